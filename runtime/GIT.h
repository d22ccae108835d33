#pragma once

#include "platform/com/InterfaceTable.h"

/// Hands the interfaces that one thread has received to the others. Any thread may use it.
///
/// It is the process's `InterfaceTable` with the errors of the core.
class CGIT
{
public:
    /// Throws a `CBaseException` when the table refuses the pointer.
    template <typename Interface>
    InterfaceCookie RegisterInterface(Interface* object)
    {
        return RegisterInterface(object, Interface::Iid);
    }

    /// For the calling thread. Null when the cookie is 0 or the table refuses.
    template <typename Interface>
    ComPtr<Interface> GetInterface(InterfaceCookie cookie)
    {
        return InterfaceTable::Instance().Get<Interface>(cookie);
    }

    void RevokeInterface(InterfaceCookie cookie) { InterfaceTable::Instance().Revoke(cookie); }

private:
    static InterfaceCookie RegisterInterface(IUnknown* object, const Guid& iid);
};
