/*
 * Registers interface pointers in the process-wide table and turns its `ComError` into a
 * `CBaseException`.
 */
#include "runtime/GIT.h"

#include "runtime/BaseException.h"

InterfaceCookie CGIT::RegisterInterface(IUnknown* object, const Guid& iid)
{
    try {
        return InterfaceTable::Instance().Register(object, iid);
    } catch (const ComError&) {
        throw CBaseException(ErrorCode::InterfaceNotRegistered);
    }
}
