#pragma once

#include "platform/com/SharedObject.h"

#include <cstdint>
#include <map>
#include <mutex>

/// Stands for an interface pointer in the table; 0 stands for none.
using InterfaceCookie = std::uint32_t;

/// Passes interfaces from one thread to others. Any thread may use it.
class InterfaceTable
{
public:
    static InterfaceTable& Instance();

    /// Keeps the object alive until it is revoked or the calling thread leaves its apartment. Throws a `ComError` for
    /// an interface that has no proxy, and on a thread that has not joined.
    template <typename Interface>
    InterfaceCookie Register(Interface* object)
    {
        return Register(object, Interface::Iid);
    }
    InterfaceCookie Register(IUnknown* object, const Guid& iid);

    /// The pointer for the calling thread: the object itself on its own thread, elsewhere a proxy. Null for a cookie
    /// that is 0 or revoked, and for an object that doesn't offer the interface or has gone with its thread.
    template <typename Interface>
    ComPtr<Interface> Get(InterfaceCookie cookie)
    {
        return ComPtr<Interface>::Attach(static_cast<Interface*>(Get(cookie, Interface::Iid)));
    }

    /// Pointers that were handed out stay usable. Returns whether the cookie was known.
    bool Revoke(InterfaceCookie cookie);

private:
    InterfaceTable() = default;

    void* Get(InterfaceCookie cookie, const Guid& iid);

    std::mutex m_lock;
    std::map<InterfaceCookie, SharedObject> m_objects;
    InterfaceCookie m_lastCookie = 0;
};
