#pragma once

#include "runtime/Logger.h"

#include <string_view>

/// Logs the entries of the device model.
class IDeviceModelLogger
{
public:
    virtual ~IDeviceModelLogger() = default;
    virtual void Log(LogLevel level, std::u16string_view message, std::u16string_view details = {}) = 0;
};
