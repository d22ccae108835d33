#pragma once

#include "device_model/DeviceModelLogger.h"
#include "device_model/ICommonServices.h"
#include "device_model/LookupService.h"

class CCommonServices final : public ICommonServices
{
public:
    IDeviceModelLogger& GetDeviceModelLogger() override { return m_logger; }
    INameLookup& GetNameLookup() override { return m_names; }

private:
    CDeviceModelLogger m_logger;
    CLookupService m_names;
};
