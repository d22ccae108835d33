#pragma once

#include "platform/com/InterfaceTable.h"

/// Passes interfaces from one thread to others. Any thread may use it.
///
/// It uses the `InterfaceTable` of the process, but throws the errors of the core.
class CGIT
{
public:
    /// Throws a `CBaseException` when the table refuses the pointer.
    template <typename Interface>
    InterfaceCookie RegisterInterface(Interface* object)
    {
        return RegisterInterface(object, Interface::Iid);
    }

    /// Returns a pointer that the calling thread may use, or null when the cookie is 0 or unknown.
    template <typename Interface>
    ComPtr<Interface> GetInterface(InterfaceCookie cookie)
    {
        return InterfaceTable::Instance().Get<Interface>(cookie);
    }

    void RevokeInterface(InterfaceCookie cookie) { InterfaceTable::Instance().Revoke(cookie); }

private:
    static InterfaceCookie RegisterInterface(IUnknown* object, const Guid& iid);
};
