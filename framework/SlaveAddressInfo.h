#pragma once

#include "framework/BusInformation.h"

#include <cstdint>

/// The short address of a HART device.
class CSlaveAddressInfo : public CBusInformation
{
public:
    CSlaveAddressInfo() : CBusInformation(GetHartBusForm()) {}

    /// Throws a `CBaseException` when there is no address yet.
    std::uint8_t GetSlaveAddress() const;
    bool IsValid() const;
    void SetSlaveAddress(std::uint8_t address);

    /// Throws also when there is no address that a device could have.
    void ReadFromXML(std::u16string_view xml) override;
};
