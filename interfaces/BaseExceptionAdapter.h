#pragma once

#include "platform/text/Text.h"

#include <cstdint>

/// The exception that other libraries derive from when they raise an error that the core is to understand.
class IBaseExceptionAdapter
{
public:
    virtual ~IBaseExceptionAdapter() = default;
    virtual std::uint16_t GetErrorCode() const = 0;
    /// Where the error arose.
    virtual Text GetTrace() const = 0;
    virtual Text GetDetails() const = 0;
};
