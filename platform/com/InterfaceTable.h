#pragma once

#include "platform/com/SharedObject.h"

#include <cstdint>
#include <map>
#include <mutex>

/// A cookie stands for an interface pointer in the table. 0 stands for none.
using InterfaceCookie = std::uint32_t;

/// Passes interfaces from one thread to others. Any thread may use it.
class InterfaceTable
{
public:
    static InterfaceTable& Instance();

    /// Keeps the object alive until the cookie is revoked or the calling thread leaves its apartment. Throws a
    /// `ComError` for an interface that has no proxy, and on a thread that has not joined.
    template <typename Interface>
    InterfaceCookie Register(Interface* object)
    {
        return Register(object, Interface::Iid);
    }
    InterfaceCookie Register(IUnknown* object, const Guid& iid);

    /// Returns a pointer that the calling thread may use: the object itself on its own thread, a proxy elsewhere.
    /// Returns null when the cookie is 0 or revoked, when the object doesn't have the interface, and when its thread
    /// has ended.
    template <typename Interface>
    ComPtr<Interface> Get(InterfaceCookie cookie)
    {
        return ComPtr<Interface>::Attach(static_cast<Interface*>(Get(cookie, Interface::Iid)));
    }

    /// Pointers that were returned before can still be used. Returns whether the cookie was known.
    bool Revoke(InterfaceCookie cookie);

private:
    InterfaceTable() = default;

    void* Get(InterfaceCookie cookie, const Guid& iid);

    std::mutex m_lock;
    std::map<InterfaceCookie, SharedObject> m_objects;
    InterfaceCookie m_lastCookie = 0;
};
