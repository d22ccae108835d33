#pragma once

#include "platform/com/Guid.h"
#include "platform/com/Result.h"
#include "platform/text/Text.h"

#include <optional>

/// What a failed method has to say beside its result.
struct ErrorInfo
{
    HRESULT result = E_FAIL;
    Guid interfaceId;
    /// The name of the class that failed.
    Text source;
    Text description;
};

/// Leaves it for the caller, on the calling thread. When the call came from another thread, it is passed on there.
void SetErrorInfo(ErrorInfo info);

/// Takes what was left for the calling thread.
std::optional<ErrorInfo> TakeErrorInfo();
