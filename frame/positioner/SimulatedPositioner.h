#pragma once

#include "frame/HartDevice.h"
#include "frame/positioner/DeviceMemory.h"
#include "frame/positioner/ValveModel.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

struct CommandDefinition;

/// A positioner on a healthy valve, as it answers at the end of a HART line. Its process values move with the clock.
///
/// One thread uses it at a time. How the line itself misbehaves is the channel's part.
class SimulatedPositioner : public IHartDevice
{
public:
    /// What the master must send to have the settings restored.
    static constexpr std::uint16_t factoryDefaultGuard = 0x5A0F;

    SimulatedPositioner();

    HartReply Execute(std::uint8_t command, std::span<const std::uint8_t> data) override;

    /// For tests: what the device holds, and what it is made to hold.
    DeviceMemory& GetMemory() { return m_memory; }

    /// The next requests are refused with this code: 32 for a busy device.
    void Refuse(std::uint8_t responseCode, std::size_t count = 1);
    /// The next answers have so many bytes more, or less.
    void ChangeLength(std::ptrdiff_t difference, std::size_t count = 1);

private:
    HartReply ExecuteExpanded(std::span<const std::uint8_t> data);
    HartReply ExecuteNumber(std::int32_t number, std::span<const std::uint8_t> data);
    /// The code with which the present state forbids the command; 0 when it may run.
    std::uint8_t FindObstacle(const CommandDefinition& definition) const;
    /// Does what the command is there for beyond storing its data in the memory. Answers the response code.
    std::uint8_t Act(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory);
    std::uint8_t RestoreFactoryDefault(DeviceMemory& memory);
    void EndStatusSimulation(DeviceMemory& memory);
    void Restart(DeviceMemory& memory);
    std::uint8_t GetDeviceStatus() const;

    DeviceMemory m_memory;
    ValveModel m_valve;
    /// The additional status that the master has acknowledged.
    std::vector<std::uint8_t> m_acknowledgedStatus;
    /// The status before its simulation, while that lasts.
    std::optional<DeviceMemory> m_trueStatus;
    bool m_isColdStart = true;
    bool m_isConfigurationChanged = false;
    bool m_isCurrentFixed = false;

    struct Disturbance
    {
        std::size_t remaining = 0;
        std::ptrdiff_t value = 0;

        std::ptrdiff_t Take() { return remaining == 0 ? 0 : (--remaining, value); }
    };
    Disturbance m_refusal;
    Disturbance m_lengthChange;
};
