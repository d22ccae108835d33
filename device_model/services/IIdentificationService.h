#pragma once

#include "device_model/ParameterBase.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

/// Holds what a device says about its type in its answer to HART command 0.
struct DeviceIdentification
{
    std::uint8_t manufacturer = 0;
    std::uint8_t deviceType = 0;
    std::uint8_t deviceRevision = 0;

    friend bool operator==(const DeviceIdentification&, const DeviceIdentification&) = default;
};

/// Tells a device from all others of its type. It is empty when the device doesn't send it, as some older ones don't.
using DeviceId = std::vector<std::uint8_t>;

/// Returns whether both can be the same device. An empty id fits any other.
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

    // These ask the device and connect first if necessary. If there is no answer, the connection is closed, so that the
    // next call makes a new one.

    /// Returns whether a device of the expected type answers, and remembers it as the current device.
    virtual bool IsExpectedDeviceTypeConnected() = 0;
    /// Returns whether the current device has replaced another one. It is true only once for each replacement.
    virtual bool TakeExchange() = 0;
    /// Returns the id of the current device.
    virtual DeviceId GetDeviceId() const = 0;
    /// Returns the id of the device that answers now, or nothing when none of the expected type does. The current
    /// device stays the same.
    virtual std::optional<DeviceId> FindExpectedDevice() = 0;
    /// Returns whether the current device still answers. Ask this while you are working on a device.
    virtual bool IsSameDeviceConnected() = 0;
    /// Does the same, but asks the device only when it or the connection was lost, or when it has been left alone for
    /// longer than this.
    virtual bool IsDeviceKept(std::chrono::milliseconds longestPause = DefaultMaxValueAge) = 0;
    /// Call it when a command gets no answer. The device may be exchanged while the channel keeps the connection.
    virtual void NoteLostAnswer() = 0;
    /// Returns whether the current device may have been exchanged since it last identified itself. Any thread may ask.
    virtual bool IsDeviceLost() const = 0;
    /// Call it with the status byte of each answer, as a device reports a restart only once.
    virtual void NoteAnswer(std::uint8_t deviceStatus) = 0;
    /// Returns how often the device has reported a restart. A restart ends its test mode, a temporary lock, and all
    /// that was fixed or simulated.
    virtual int GetRestartCount(const DeviceId& device) const = 0;
    /// Returns how often an answer or the connection was lost, or a restart was reported. While it stays the same,
    /// nobody can have restarted or exchanged the device. After a loss, only the channel may have heard of a restart.
    virtual int GetInterruptionCount() const = 0;
    /// Sets a function that is called whenever a restart is reported, before the values of that answer are stored.
    virtual void SetRestartHandler(std::function<void()> handler) = 0;
    /// Returns whether the last question was answered by a device of another type.
    virtual bool HasOtherTypeAnswered() const = 0;
    /// Returns why the last check has failed, as a text for the user. After a lost answer, it says that there is no
    /// connection.
    virtual std::u16string GetIdentificationError() const = 0;
};
