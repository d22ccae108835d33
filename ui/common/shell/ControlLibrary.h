#pragma once

#include "platform/com/ClassFactory.h"
#include "ui/common/shell/FdtActiveX.h"

// What the entry points of a library do that holds one control.

HRESULT GetControlClass(const ControlIdentity& identity, ObjectCreator creator, const Guid& classId, const Guid& iid,
                        void** object);
/// The function is one of the library.
HRESULT RegisterControl(const ControlIdentity& identity, const void* function);
HRESULT UnregisterControl(const ControlIdentity& identity);
