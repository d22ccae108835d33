#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// What a device says about itself in its answer to HART command 0.
struct DeviceIdentification
{
    std::uint8_t manufacturer = 0;
    std::uint8_t deviceType = 0;
    std::uint8_t deviceRevision = 0;

    friend bool operator==(const DeviceIdentification&, const DeviceIdentification&) = default;
};

/// Tells a device from all others of its type. Empty when the device doesn't say it, as older ones.
using DeviceId = std::vector<std::uint8_t>;

/// Returns whether nothing speaks against it.
inline bool IsSameDevice(const DeviceId& first, const DeviceId& second)
{
    return first.empty() || second.empty() || first == second;
}

/// Makes sure that the device at the other end is the one that this software was made for.
class IIdentificationService
{
public:
    virtual ~IIdentificationService() = default;

    virtual void SetExpectedIdentification(const DeviceIdentification& expected) = 0;

    // Each question to the device connects when there is no connection. One that can't be exchanged ends it, so that
    // the next makes a new one.

    /// Asks the device. False when anything fails.
    virtual bool IsExpectedDeviceTypeConnected() = 0;
    /// Whether that has found another device of the type than before. True once for each exchange.
    virtual bool TakeExchange() = 0;
    /// Returns the device that it has found last.
    virtual DeviceId GetDeviceId() const = 0;
    /// Returns the device that is there now, if it is of the expected type.
    virtual std::optional<DeviceId> FindExpectedDevice() = 0;
    /// For those who have begun to work on a device: false also when the answer is that of another device than the last
    /// time that the other question was asked.
    virtual bool IsSameDeviceConnected() = 0;
    /// The same, but asks only when the connection was lost.
    virtual bool IsDeviceKept() = 0;
    /// What the device said of its condition then.
    virtual std::uint8_t GetDeviceStatus() const = 0;
    /// Why the last result was false, as a text for the user.
    virtual std::u16string GetIdentificationError() const = 0;
};
