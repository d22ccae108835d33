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

/// What the device does while nobody asks it anything: it positions the valve, calibrates and tests it, counts, and
/// looks out for alarms.
///
/// The valve stands in a pipe whose process controller moves the loop current slowly up and down around 12 mA.
class DeviceProcess
{
public:
    DeviceProcess();
    DeviceProcess(const DeviceProcess&) = delete;
    DeviceProcess& operator=(const DeviceProcess&) = delete;

    /// Brings all to the present time. The status is that of the device itself, whatever a master simulates. Process
    /// values that a master has fixed stay.
    void Update(DeviceMemory& memory, DeviceMemory& status, bool isCurrentFixed);

    /// One at a time. The device does nothing else for masters during the first of them.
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
    /// By the mode that the memory names.
    void BeginCalibration(DeviceMemory& memory, DeviceMemory& status);
    void EnterTestMode(DeviceMemory& memory, DeviceMemory& status);
    void LeaveTestMode(DeviceMemory& memory, DeviceMemory& status);
    /// Null outside the test mode.
    TestMode* GetTestMode() { return m_test ? &*m_test : nullptr; }

    /// Ends whatever the device was doing. Nobody logs it.
    void LosePower(DeviceMemory& status);

    /// Percent.
    double GetPosition() const { return m_valve.GetPosition(); }
    DeviceLogs& GetLogs() { return m_logs; }

    /// May be changed at any time.
    DeviceFaults faults;

private:
    using Time = std::chrono::milliseconds;

    void Begin(Activity activity, Time duration);
    void EndActivity(DeviceMemory& memory, DeviceMemory& status);
    void ShowActivity(DeviceMemory& status);
    void Step(double setpoint, const UsageCounters::DeadBands& deadBands);

    const Time m_start;
    /// Up to when the valve has moved.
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
    /// The bit that says what the device is doing.
    std::uint8_t m_shownActivity = 0;
};
