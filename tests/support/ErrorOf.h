#pragma once

#include "runtime/BaseException.h"

/// The code that a call throws; the value 0 when it throws nothing.
template <typename Call>
ErrorCode ErrorOf(const Call& call)
{
    try {
        call();
        return {};
    } catch (const CBaseException& error) {
        return error.GetCode();
    }
}
