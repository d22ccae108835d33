#pragma once

#include "device_model/IInitializer.h"

class IDeviceModel;

/// Tells the services what is transferred, and which device they talk to.
class CDeviceModelServicesInitializer final : public IInitializer
{
public:
    explicit CDeviceModelServicesInitializer(IDeviceModel& model) : m_model(model) {}

    void Initialize() override;

private:
    IDeviceModel& m_model;
};
