#pragma once

#include "device_model/services/IIdentificationService.h"
#include "interfaces/HartAccess.h"

#include <string_view>

class IParameters;

/// Belongs to the worker thread.
class CHARTIdentificationService final : public IIdentificationService
{
public:
    CHARTIdentificationService(IHartAccess& hartAccess, IParameters& parameters)
        : m_hartAccess(hartAccess), m_parameters(parameters)
    {
    }

    void SetExpectedIdentification(const DeviceIdentification& expected) override { m_expected = expected; }
    bool IsExpectedDeviceTypeConnected() override;
    std::uint8_t GetDeviceStatus() const override { return m_deviceStatus; }
    std::u16string GetIdentificationError() const override { return m_error; }

private:
    HartResponse Identify();
    bool CompareIdentification(std::span<const std::uint8_t> response);

    IHartAccess& m_hartAccess;
    IParameters& m_parameters;
    DeviceIdentification m_expected;
    std::uint8_t m_deviceStatus = 0;
    std::u16string m_error;
};
