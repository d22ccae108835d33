#pragma once

#include "interfaces/DTMStatus.h"
#include "runtime/BaseException.h"

/// Runs work that may throw. An exception is logged under the instance's tag, and the result is then empty.
template <typename Work>
auto LogFailure(const IDTMStatus& status, const SourceLocation& location, const Work& work) -> decltype(work())
{
    try {
        return work();
    } catch (...) {
        LogCurrentException(status.GetTag(), location);
        return decltype(work())();
    }
}
