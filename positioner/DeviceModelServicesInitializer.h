#pragma once

#include "device_model/IInitializer.h"

class IDeviceModel;

/// Tells the services which parameters to transfer, and which type of device to expect.
class CDeviceModelServicesInitializer final : public IInitializer
{
public:
    explicit CDeviceModelServicesInitializer(IDeviceModel& model) : m_model(model) {}

    void Initialize() override;

private:
    IDeviceModel& m_model;
};
