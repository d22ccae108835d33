#pragma once

#include "framework/BusInformation.h"

#include <cstdint>

/// Holds the short address of a HART device.
class CSlaveAddressInfo : public CBusInformation
{
public:
    CSlaveAddressInfo() : CBusInformation(GetHartBusForm()) {}

    /// Throws a `CBaseException` when there is no address yet.
    std::uint8_t GetSlaveAddress() const { return GetBusAddress(); }
    bool IsValid() const;
    void SetSlaveAddress(std::uint8_t address);

    /// Also throws when the address is missing or is none that a device could have.
    void ReadFromXML(std::u16string_view xml) override;
};
