#pragma once

#include "framework/BusInformation.h"

#include <cstdint>
#include <mutex>
#include <string>

/// The short address of a HART device. Any thread may use it.
class CSlaveAddressInfo : public CBusInformation
{
public:
    /// Throws a `CBaseException` when there is no address yet.
    std::uint8_t GetSlaveAddress() const;
    /// Marks it as changed only when it differs.
    void SetSlaveAddress(std::uint8_t address);

    void Parse(std::u16string_view xml) override;
    std::u16string WriteToXML() const override;

private:
    /// As the frame has written them.
    struct Values
    {
        std::u16string address;
        std::u16string readAccess;
        std::u16string writeAccess;
    };

    Values GetValues() const;

    mutable std::mutex m_lock;
    Values m_values;
};
