#pragma once

#include "device_model/IDeviceModelLogger.h"

/// Writes the entries of the device model to the core's log. It also logs its own start and end.
class CDeviceModelLogger final : public IDeviceModelLogger
{
public:
    CDeviceModelLogger();
    ~CDeviceModelLogger() override;
    void Log(LogLevel level, std::u16string_view message, std::u16string_view details = {}) override;
};
