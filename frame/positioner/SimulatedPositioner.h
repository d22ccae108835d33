#pragma once

#include "frame/HartDevice.h"
#include "frame/positioner/DeviceMemory.h"
#include "frame/positioner/DeviceProcess.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <vector>

struct CommandDefinition;

/// Simulates a positioner on a valve, at the end of a HART line. The valve moves with the clock, and has no faults
/// until somebody sets one.
///
/// Only one thread may use it at a time. The channel simulates faults of the line.
class SimulatedPositioner : public IHartDevice
{
public:
    /// A master must send this value to restore the factory settings.
    static constexpr std::uint16_t factoryDefaultGuard = 0x5A0F;

    SimulatedPositioner();

    HartReply Execute(std::uint8_t command, std::span<const std::uint8_t> data) override
    {
        return Answer(Master::Primary, command, data);
    }
    /// Serves somebody who works on the same valve with a handheld.
    HartReply ExecuteForHandheld(std::uint8_t command, std::span<const std::uint8_t> data)
    {
        return Answer(Master::Secondary, command, data);
    }

    /// Lets tests read and change the device's memory.
    DeviceMemory& GetMemory() { return m_memory; }

    DeviceFaults& GetFaults() { return m_process.faults; }
    /// Returns the position in percent of the travel.
    double GetPosition() const { return m_process.GetPosition(); }
    /// Returns whether the valve follows the loop normally: no function runs, nothing is fixed or simulated, and our
    /// master hasn't locked the device.
    bool IsInService() const;

    /// Interrupts the power for a moment. The device restarts and forgets what it was doing.
    void LosePower();

    /// Refuses the next requests with this code, such as 32 for a busy device.
    void Refuse(std::uint8_t responseCode, std::size_t count = 1);
    /// Refuses the next requests of one command.
    void RefuseCommand(std::int32_t command, std::uint8_t responseCode, std::size_t count = 1);
    /// Makes the next answers longer or shorter by this number of bytes.
    void ChangeLength(std::ptrdiff_t difference, std::size_t count = 1);

private:
    /// The device tells two masters apart: who has locked it, and who has heard of a restart.
    enum class Master
    {
        Primary,
        Secondary,
    };
    HartReply Answer(Master master, std::uint8_t command, std::span<const std::uint8_t> data);
    HartReply ExecuteExpanded(std::span<const std::uint8_t> data);
    HartReply ExecuteNumber(std::int32_t number, std::span<const std::uint8_t> data);
    /// Returns the response code that a test has asked for, or 0.
    std::uint8_t TakeRefusal(std::int32_t command);
    /// Returns the response code if the current state forbids the command, or 0 when it may run.
    std::uint8_t FindObstacle(const CommandDefinition& definition) const;
    /// Does what the command does besides storing its data. Returns the response code.
    std::uint8_t Act(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory);
    /// Does the part of `Act` for commands that control device functions.
    std::uint8_t RunFunction(std::int32_t number, std::span<const std::uint8_t> data, DeviceMemory& memory);
    std::uint8_t RestoreFactoryDefault(DeviceMemory& memory);
    /// Returns whether the master that sends the current command has locked the device.
    bool IsLockedBySender() const;
    std::uint8_t ChangeLock(DeviceMemory& memory) const;
    /// Stores what the input measures at the current loop current.
    void TrimInput(DeviceMemory& memory, std::int32_t calibrationValue);
    void StoreSamples(DeviceMemory& memory);
    std::uint8_t ClearAlarm(DeviceMemory& memory);
    /// Returns the memory with the device's true status. It is a separate one while a master simulates another status.
    DeviceMemory& GetTrueStatus(DeviceMemory& memory) { return m_trueStatus ? *m_trueStatus : memory; }
    void EndStatusSimulation(DeviceMemory& memory);
    void Restart(DeviceMemory& memory);
    /// Sets the bits that follow from the rest of the status.
    void CompleteStatus();
    /// Returns the status byte of an answer. `memory` holds the true status, or the simulated one.
    std::uint8_t GetDeviceStatus(const DeviceMemory& memory) const;

    DeviceMemory m_memory;
    DeviceProcess m_process;
    /// This is the additional status that the master has acknowledged.
    std::vector<std::uint8_t> m_acknowledgedStatus;
    /// Holds the true status while a master simulates another one.
    std::optional<DeviceMemory> m_trueStatus;
    /// This is the master that sends the current command.
    Master m_sender = Master::Primary;
    /// Holds the masters that haven't had an answer since the last restart.
    std::set<Master> m_coldMasters = {Master::Primary, Master::Secondary};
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
