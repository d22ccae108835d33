#pragma once

#include "platform/text/Text.h"

#include <cstdint>

/// Other libraries derive their exceptions from this, so that the core understands them.
class IBaseExceptionAdapter
{
public:
    virtual ~IBaseExceptionAdapter() = default;
    virtual std::uint16_t GetErrorCode() const = 0;
    /// Returns where the error arose.
    virtual Text GetTrace() const = 0;
    virtual Text GetDetails() const = 0;
};
