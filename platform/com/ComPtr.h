#pragma once

#include "platform/com/ComError.h"
#include "platform/com/Unknown.h"

#include <cstddef>
#include <utility>

/// Counts references to an interface. Calling through an empty pointer throws a `ComError` with E_POINTER.
template <typename Interface>
class ComPtr
{
public:
    ComPtr() noexcept = default;
    ComPtr(std::nullptr_t) noexcept {}
    ComPtr(Interface* object) noexcept : m_object(object)
    {
        if (m_object)
            m_object->AddRef();
    }
    ComPtr(const ComPtr& other) noexcept : ComPtr(other.m_object) {}
    ComPtr(ComPtr&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <typename Derived>
    ComPtr(const ComPtr<Derived>& other) noexcept requires std::convertible_to<Derived*, Interface*>
        : ComPtr(static_cast<Interface*>(other.Get()))
    {
    }
    ~ComPtr()
    {
        if (m_object)
            m_object->Release();
    }

    ComPtr& operator=(ComPtr other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }

    /// Takes over a reference that was already counted.
    static ComPtr Attach(Interface* object) noexcept
    {
        ComPtr pointer;
        pointer.m_object = object;
        return pointer;
    }
    /// Hands the reference over to the caller, who must release it.
    Interface* Detach() noexcept { return std::exchange(m_object, nullptr); }

    Interface* Get() const noexcept { return m_object; }
    explicit operator bool() const noexcept { return m_object != nullptr; }
    Interface* operator->() const
    {
        if (!m_object)
            throw ComError(E_POINTER);
        return m_object;
    }
    friend bool operator==(const ComPtr&, const ComPtr&) = default;

    /// Returns another interface of the same object, or null when the object doesn't have it. Throws any other failure.
    template <typename Other>
    ComPtr<Other> Query() const
    {
        if (!m_object)
            return nullptr;
        void* other = nullptr;
        const HRESULT result = m_object->QueryInterface(Other::Iid, &other);
        if (result != E_NOINTERFACE && Failed(result))
            throw ComError(result);
        return ComPtr<Other>::Attach(static_cast<Other*>(other));
    }

private:
    Interface* m_object = nullptr;
};
