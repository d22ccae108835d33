#pragma once

#include "frame/HartDevice.h"
#include "frame/positioner/DeviceMemory.h"
#include "frame/positioner/DeviceProcess.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <vector>

struct CommandDefinition;

/// A positioner on a valve, as it answers at the end of a HART line. The valve moves with the clock, and is healthy as
/// long as nobody sets a fault.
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

    DeviceFaults& GetFaults() { return m_process.faults; }
    /// Percent of the travel.
    double GetPosition() const { return m_process.GetPosition(); }
    /// Whether the valve follows the loop as before any master came: no function runs, nothing is fixed or simulated in
    /// its place, and our master has no lock.
    bool IsInService() const;

    /// For a moment: the device starts again, and has forgotten what it was doing.
    void LosePower();

    /// The next requests are refused with this code: 32 for a busy device.
    void Refuse(std::uint8_t responseCode, std::size_t count = 1);
    /// The same for one command alone, as long as the count says.
    void RefuseCommand(std::int32_t command, std::uint8_t responseCode, std::size_t count = 1);
    /// The next answers have so many bytes more, or less.
    void ChangeLength(std::ptrdiff_t difference, std::size_t count = 1);

private:
    HartReply ExecuteExpanded(std::span<const std::uint8_t> data);
    HartReply ExecuteNumber(std::int32_t number, std::span<const std::uint8_t> data);
    /// The code that a test wants; 0 for none.
    std::uint8_t TakeRefusal(std::int32_t command);
    /// The code with which the present state forbids the command; 0 when it may run.
    std::uint8_t FindObstacle(const CommandDefinition& definition) const;
    /// Does what the command is there for beyond storing its data in the memory. Answers the response code.
    std::uint8_t Act(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory);
    /// The part of it that functions of the device are about.
    std::uint8_t RunFunction(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory);
    std::uint8_t RestoreFactoryDefault(DeviceMemory& memory);
    /// Stores what the input measures at the present current.
    void TrimInput(DeviceMemory& memory, std::int32_t calibrationValue);
    void StoreSamples(DeviceMemory& memory);
    std::uint8_t ClearAlarm(DeviceMemory& memory);
    /// The status of the device itself, which the memory doesn't hold while a master simulates another one.
    DeviceMemory& GetTrueStatus(DeviceMemory& memory) { return m_trueStatus ? *m_trueStatus : memory; }
    void EndStatusSimulation(DeviceMemory& memory);
    void Restart(DeviceMemory& memory);
    std::uint8_t GetDeviceStatus() const;

    DeviceMemory m_memory;
    DeviceProcess m_process;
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
    std::map<std::int32_t, Disturbance> m_commandRefusals;
    Disturbance m_lengthChange;
};
