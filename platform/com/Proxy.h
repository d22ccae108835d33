#pragma once

#include "platform/com/ComObject.h"
#include "platform/com/SharedObject.h"

#include <concepts>
#include <tuple>
#include <type_traits>

// An interface that other threads call needs a proxy. Write it by hand, with one line for each method:
//
//     class UpdateUIProxy : public Proxy<IUpdateUI>
//     {
//     public:
//         using Proxy::Proxy;
//         HRESULT Update(UpdateCode code, const Text& text) override { return Call(&IUpdateUI::Update, code, text); }
//     };
//
// Register it once, before the interface is first passed to another thread:
//
//     RegisterProxy<UpdateUIProxy>();
//
// All methods must return an HRESULT. Interfaces among the arguments are converted for the other thread automatically.
// Pass them in as `IThing*` and out as `ComPtr<IThing>*`. Their types must be complete, and they need proxies of their
// own. All other arguments are used in place, since the caller waits, so they must not contain interfaces.

/// Only proxies have this interface, so it tells them from the objects that they stand for.
class IProxy : public IUnknown
{
public:
    static constexpr Guid Iid = u"8e698128-8f5d-422a-a0aa-4fecc23ca0db"_guid;

    virtual const SharedObject& GetTarget() const = 0;
};

namespace ProxyDetail {

template <typename Type>
concept Interface = std::derived_from<Type, IUnknown>;

/// Takes an argument to the object's thread, and back.
template <typename Parameter>
class Argument
{
public:
    explicit Argument(Parameter value) : m_value(static_cast<Parameter&&>(value)) {}
    Parameter EnterCall() { return static_cast<Parameter&&>(m_value); }
    void LeaveCall() {}
    void Return() {}

private:
    Parameter m_value;
};

template <Interface Type>
class Argument<Type*>
{
public:
    explicit Argument(Type* object) : m_shared(object) {}
    Type* EnterCall()
    {
        m_object = m_shared.Get<Type>();
        return m_object.Get();
    }
    void LeaveCall() { m_object = nullptr; }
    void Return() {}

private:
    SharedObject m_shared;
    ComPtr<Type> m_object;
};

template <Interface Type>
class Argument<ComPtr<Type>*>
{
public:
    explicit Argument(ComPtr<Type>* result) : m_result(result) {}
    ComPtr<Type>* EnterCall() { return m_result ? &m_object : nullptr; }
    void LeaveCall()
    {
        m_shared = SharedObject(m_object.Get());
        m_object = nullptr;
    }
    void Return()
    {
        if (m_result)
            *m_result = m_shared.Get<Type>();
    }

private:
    ComPtr<Type>* m_result;
    SharedObject m_shared;
    ComPtr<Type> m_object;
};

// A proxy for `IUnknown` needs only `IProxy`, which derives from it.
template <Interface Type>
using ProxyObject = std::conditional_t<std::same_as<Type, IUnknown>, ComObject<IProxy>, ComObject<Type, IProxy>>;

} // namespace ProxyDetail

/// Derive proxy classes from this.
template <ProxyDetail::Interface Type>
class Proxy : public ProxyDetail::ProxyObject<Type>
{
public:
    using Target = Type;

    explicit Proxy(SharedObject target) : m_target(std::move(target)) {}

    HRESULT QueryInterface(const Guid& iid, void** object) override
    {
        const HRESULT result = ProxyDetail::ProxyObject<Type>::QueryInterface(iid, object);
        return result == E_NOINTERFACE ? m_target.Query(iid, object) : result;
    }

    const SharedObject& GetTarget() const override { return m_target; }

protected:
    template <typename... Parameters, typename... Arguments>
    HRESULT Call(HRESULT (Type::*method)(Parameters...), Arguments&&... arguments)
    {
        // Others may release the proxy during the call.
        const ComPtr<Type> self(this);
        if (m_target.IsOfThisThread()) {
            const auto call = [&](IUnknown& object) { return (static_cast<Type&>(object).*method)(arguments...); };
            return m_target.Call(std::ref(call));
        }

        try {
            std::tuple<ProxyDetail::Argument<Parameters>...> passed(arguments...);
            const auto call = [&](IUnknown& object) {
                return std::apply(
                    [&](auto&... argument) {
                        const HRESULT result = (static_cast<Type&>(object).*method)(argument.EnterCall()...);
                        (argument.LeaveCall(), ...);
                        return result;
                    },
                    passed);
            };
            const HRESULT result = m_target.Call(std::ref(call));
            if (Succeeded(result))
                std::apply([](auto&... argument) { (argument.Return(), ...); }, passed);
            return result;
        } catch (const ComError& error) {
            return error.Result();
        }
    }

private:
    SharedObject m_target;
};

using ProxyFactory = ComPtr<IUnknown> (*)(const SharedObject& target);

/// Does nothing when the interface already has a proxy.
void RegisterProxy(const Guid& iid, ProxyFactory factory);
bool HasProxy(const Guid& iid);
HRESULT CreateProxy(const SharedObject& target, const Guid& iid, void** proxy);

template <typename ProxyClass>
void RegisterProxy()
{
    RegisterProxy(ProxyClass::Target::Iid, [](const SharedObject& target) -> ComPtr<IUnknown> {
        return static_cast<typename ProxyClass::Target*>(MakeCom<ProxyClass>(target).Get());
    });
}
