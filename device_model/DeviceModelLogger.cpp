#include "device_model/DeviceModelLogger.h"

CDeviceModelLogger::CDeviceModelLogger()
{
    Log(LogLevel::Info, u"Device Model Logger created.");
}

CDeviceModelLogger::~CDeviceModelLogger()
{
    Log(LogLevel::Info, u"Device Model Logger terminated.");
}

void CDeviceModelLogger::Log(LogLevel level, std::u16string_view message, std::u16string_view details)
{
    GetLogger().Log(level, u">>DeviceModel<<", std::u16string_view(), message, details);
}
