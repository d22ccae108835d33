#pragma once

#include "platform/com/ComPtr.h"

#include <atomic>

/// Implements `IUnknown` on top of a class that itself derives from the listed interfaces.
///
/// The first interface also serves as the object's identity. A new object has no reference yet, so create it with
/// `MakeCom`.
template <typename Base, typename First, typename... Others>
class ComObjectOn : public Base
{
public:
    HRESULT QueryInterface(const Guid& iid, void** object) override
    {
        if (!object)
            return E_POINTER;
        *object = iid == IUnknown::Iid ? static_cast<First*>(this) : Find<First, Others...>(iid);
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }

    std::uint32_t AddRef() override { return m_references.fetch_add(1, std::memory_order_relaxed) + 1; }

    std::uint32_t Release() override
    {
        const std::uint32_t left = m_references.fetch_sub(1, std::memory_order_acq_rel) - 1;
        if (left == 0)
            delete this;
        return left;
    }

protected:
    using Base::Base;
    ComObjectOn() = default;
    ComObjectOn(const ComObjectOn&) = delete;
    ComObjectOn& operator=(const ComObjectOn&) = delete;
    ~ComObjectOn() override = default;

private:
    template <typename Interface, typename... Rest>
    void* Find(const Guid& iid)
    {
        if (iid == Interface::Iid)
            return static_cast<Interface*>(this);
        if constexpr (sizeof...(Rest) > 0)
            return Find<Rest...>(iid);
        return nullptr;
    }

    std::atomic<std::uint32_t> m_references = 0;
};

template <typename... Interfaces>
class InterfacesOf : public Interfaces...
{
};

/// Implements `IUnknown` for a class that offers the listed interfaces.
template <typename First, typename... Others>
class ComObject : public ComObjectOn<InterfacesOf<First, Others...>, First, Others...>
{
};

template <typename Class, typename... Arguments>
ComPtr<Class> MakeCom(Arguments&&... arguments)
{
    return ComPtr<Class>(new Class(std::forward<Arguments>(arguments)...));
}
