#pragma once

#include "interfaces/DTMStatus.h"
#include "runtime/BaseException.h"

/// Runs work that must not throw. What it throws goes to the log under the instance's tag, and the result is empty.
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
