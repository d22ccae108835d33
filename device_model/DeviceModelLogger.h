#pragma once

#include "device_model/IDeviceModelLogger.h"

/// Writes to the core's log, where it also notes its own start and end.
class CDeviceModelLogger final : public IDeviceModelLogger
{
public:
    CDeviceModelLogger();
    ~CDeviceModelLogger() override;
    void Log(LogLevel level, std::u16string_view message, std::u16string_view details = {}) override;
};
