#pragma once

#include "platform/com/Guid.h"
#include "platform/com/Result.h"
#include "platform/text/Text.h"

#include <optional>

/// Describes a failure in more detail than the result of the method.
struct ErrorInfo
{
    HRESULT result = E_FAIL;
    Guid interfaceId;
    /// This names the class that has failed.
    Text source;
    Text description;
};

/// Leaves the information for the caller, on the calling thread. When the call came from another thread, it is passed
/// on to that thread.
void SetErrorInfo(ErrorInfo info);

/// Returns and removes the information that was left for the calling thread.
std::optional<ErrorInfo> TakeErrorInfo();
