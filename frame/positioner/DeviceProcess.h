#pragma once

#include "frame/positioner/AlarmWatch.h"
#include "frame/positioner/CalibrationRun.h"
#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/DeviceLogs.h"
#include "frame/positioner/DeviceMemory.h"
#include "frame/positioner/TestMode.h"
#include "frame/positioner/UsageCounters.h"
#include "frame/positioner/Valve.h"

#include <chrono>
#include <cstdint>
#include <optional>

/// Simulates what the device does by itself: it positions, calibrates and tests the valve, and it updates its counters
/// and alarms.
///
/// The process controller of the plant moves the loop current slowly up and down around 12 mA.
class DeviceProcess
{
public:
    DeviceProcess();
    DeviceProcess(const DeviceProcess&) = delete;
    DeviceProcess& operator=(const DeviceProcess&) = delete;

    /// Simulates the time since the last call. `status` is the device's true status, even while a master simulates
    /// another one. Process values that a master has fixed stay as they are.
    void Update(DeviceMemory& memory, DeviceMemory& status, bool isCurrentFixed);

    /// The device does one of these at a time. During the first three it refuses all other work.
    enum class Activity
    {
        None,
        Restarting,
        SelfTesting,
        Restoring,
        Calibrating,
        Testing,
    };
    Activity GetActivity() const { return m_activity; }
    bool IsOccupied() const { return m_activity >= Activity::Restarting && m_activity <= Activity::Restoring; }

    void BeginOccupation(Activity activity);
    /// Starts the calibration with the mode in the memory.
    void BeginCalibration(DeviceMemory& memory, DeviceMemory& status);
    void EnterTestMode(DeviceMemory& memory, DeviceMemory& status);
    void LeaveTestMode(DeviceMemory& memory, DeviceMemory& status);
    /// Returns null outside the test mode.
    TestMode* GetTestMode() { return m_test ? &*m_test : nullptr; }

    /// Ends the current activity without a log entry.
    void LosePower(DeviceMemory& status);

    /// Returns the position in percent.
    double GetPosition() const { return m_valve.GetPosition(); }
    DeviceLogs& GetLogs() { return m_logs; }

    /// You can change these at any time.
    DeviceFaults faults;

private:
    using Time = std::chrono::milliseconds;

    void Begin(Activity activity, Time duration);
    void EndActivity(DeviceMemory& memory, DeviceMemory& status);
    void ShowActivity(DeviceMemory& status);
    void Step(double setpoint, const UsageCounters::DeadBands& deadBands);

    const Time m_start;
    /// The valve has been simulated up to this time.
    Time m_time;

    Valve m_valve{faults};
    double m_target = 50;
    UsageCounters m_counters{m_valve.GetPosition()};
    AlarmWatch m_alarmWatch;
    DeviceLogs m_logs;

    Activity m_activity = Activity::None;
    Time m_endOfActivity{};
    std::optional<CalibrationRun> m_calibration;
    std::optional<TestMode> m_test;
    /// This is the status bit of the current activity.
    std::uint8_t m_shownActivity = 0;
};
