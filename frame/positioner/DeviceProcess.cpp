/*
 * Simulates the valve and the device's functions in steps of 20 ms until it has caught up with the
 * clock. A step picks the target, moves the valve and lets the counters and a running test or
 * calibration follow. After the steps, the last state is measured once and feeds the counters,
 * alarms, status and process values. Calibrations, restarts and self-tests end by time within the
 * steps, while a test mode lasts until it is left or the power fails. Settings and results go to
 * `memory`, but alarm and activity bits go to `status`, which may be another memory.
 */
#include "frame/positioner/DeviceProcess.h"

#include "frame/positioner/ProcessValues.h"
#include "platform/threads/Clock.h"
#include "positioner/ParameterIds.h"

#include <cmath>
#include <numbers>

using namespace ParameterIds;
using namespace std::chrono_literals;

namespace {

constexpr std::chrono::milliseconds stepTime = 20ms;
constexpr double stepSeconds = std::chrono::duration<double>(stepTime).count();

/// If more time has passed than this, only the last part of it is simulated in detail.
constexpr std::chrono::milliseconds longestFollowedTime = 1min;

/// These bits are in byte 0 of the device status.
enum ActivityBit : std::uint8_t
{
    CalibrationRunning = 0x02,
    StrokeTestRunning = 0x04,
    DiagnosisRunning = 0x08,
};

/// Says in the log how a device function has ended.
enum Outcome : std::uint8_t
{
    Started = 0,
    Completed = 1,
    Failed = 2,
    Aborted = 3,
};

constexpr std::uint8_t calibrationFunction = 1;

// The function is in the high byte, so a completed calibration gives 0x0101.
constexpr std::uint16_t Event(std::uint8_t function, Outcome outcome)
{
    return static_cast<std::uint16_t>(function << 8 | outcome);
}

// The swing starts at zero. With an amplitude of 0.8 around 12, the current stays between 11.2 and
// 12.8.
double Swing(double amplitude, std::chrono::duration<double> time, std::chrono::duration<double> period)
{
    return amplitude * std::sin(2 * std::numbers::pi * (time / period));
}

} // namespace

// The class must declare `m_start` before `m_time`, as members are initialised in that order.
DeviceProcess::DeviceProcess() : m_start(GetClock().Now()), m_time(m_start) {}

void DeviceProcess::Update(DeviceMemory& memory, DeviceMemory& status, bool isCurrentFixed)
{
    const Time now = GetClock().Now();
    const Time before = m_time;
    const auto deadBands = UsageCounters::ReadDeadBands(memory);
    // After ten idle minutes, nine are credited to the counters at once with the valve at rest,
    // and the last one is simulated. During an activity nothing may be skipped, because its course
    // depends on the steps.
    if (m_activity == Activity::None && now - m_time > longestFollowedTime) {
        const Time skipped = now - m_time - longestFollowedTime;
        m_counters.Follow(m_valve.GetPosition(), false, skipped, deadBands);
        m_time += skipped;
    }

    const std::optional<double> simulatedSetpoint = GetSimulatedSetpoint(memory);
    const double fixedCurrent = memory.GetNumber(loopCurrent);
    // The lambda reads `m_time` when it is called, so the current changes from step to step.
    const auto getCurrent = [&] { return isCurrentFixed ? fixedCurrent : 12 + Swing(0.8, m_time - m_start, 1min); };
    // Time that doesn't fill a step is left for the next call. After 50 ms, two steps run and 10
    // ms remain.
    while (m_time + stepTime <= now) {
        m_time += stepTime;
        Step(simulatedSetpoint.value_or(ToPercent(getCurrent())), deadBands);
        // Checking after each step ends the activity at its simulated time, even when one call
        // covers several minutes. The remaining steps then follow the setpoint again.
        if (m_activity != Activity::None && m_time >= m_endOfActivity)
            EndActivity(memory, status);
    }

    const Measurement measurement = {.position = m_valve.GetPosition(),
                                     .target = m_target,
                                     .current = getCurrent(),
                                     .celsius = 24 + Swing(1.5, m_time - m_start, 20min)};
    m_counters.FollowTemperature(measurement.celsius, m_time - before);
    m_counters.Store(memory);
    // Rounding both times down before subtracting keeps fractions from getting lost over many
    // short calls. From 0.9 s to 1.1 s this counts one second, while the rounded difference would
    // be 0.
    const auto seconds =
        std::chrono::floor<std::chrono::seconds>(m_time) - std::chrono::floor<std::chrono::seconds>(before);
    memory.SetNumber(vDevDiagParm1D, memory.GetNumber(vDevDiagParm1D) + static_cast<double>(seconds.count()));

    Alarms alarms(m_logs, memory, status);
    m_alarmWatch.Watch(measurement, m_time - before, faults, memory, alarms);
    // This repeats with each update as long as the failed stroke exists, but an alarm that is
    // already raised isn't logged again.
    if (m_test && m_test->GetStroke() && m_test->GetStroke()->GetFailure() != 0)
        alarms.Raise(Alarm::PartialStrokeTestFailed);
    // `EndActivity` doesn't touch the activity bits, so a calibration that ended in the loop
    // disappears from the status here.
    ShowActivity(status);

    memory.SetNumber(loopCurrent, measurement.current);
    ReportProcessValues(memory, measurement, m_time);
}

void DeviceProcess::Step(double setpoint, const UsageCounters::DeadBands& deadBands)
{
    // A test takes precedence over a calibration, and both over the setpoint. The calibration's
    // target must be read before `Follow` moves its time on.
    m_target = m_test ? m_test->MoveTarget(stepSeconds) : m_calibration ? m_calibration->GetTarget() : setpoint;
    m_valve.Move(m_target, stepSeconds);
    const double position = m_valve.GetPosition();
    m_counters.Follow(position, m_valve.IsMoving(), stepTime, deadBands);
    if (m_test)
        m_test->Record(position, stepTime, faults);
    if (m_calibration)
        m_calibration->Follow(position, stepTime);
}

void DeviceProcess::Begin(Activity activity, Time duration)
{
    m_activity = activity;
    // The fault is read only here. Switching it later doesn't change when the running activity
    // ends.
    m_endOfActivity = faults.isNeverReady || duration == Forever ? Forever : m_time + duration;
}

void DeviceProcess::BeginOccupation(Activity activity)
{
    Begin(activity, activity == Activity::Restarting ? 3s : activity == Activity::SelfTesting ? 5s : 12s);
}

void DeviceProcess::BeginCalibration(DeviceMemory& memory, DeviceMemory& status)
{
    // Without air the request has no effect: nothing is started or logged.
    if (!faults.hasAir)
        return;
    // The run and the activity get the same duration, so the last target is reached before the run
    // is evaluated.
    const Time duration = memory.GetNumber(lvAutoMode) == 0 ? 130s : 40s;
    m_calibration.emplace(duration);
    Begin(Activity::Calibrating, duration);
    m_logs.Log(DeviceLogs::FunctionStarted, Event(calibrationFunction, Started), memory);
    ShowActivity(status);
}

void DeviceProcess::EnterTestMode(DeviceMemory& memory, DeviceMemory& status)
{
    m_test.emplace(memory, m_target);
    Begin(Activity::Testing, Forever);
    m_logs.Log(DeviceLogs::FunctionStarted, Event(m_test->GetFunction(), Started), memory);
    // The test mode is entered all the same and has to be left in the usual way.
    if (faults.refusesTests)
        Alarms(m_logs, memory, status).Raise(Alarm::PartialStrokeTestFailed);
    ShowActivity(status);
}

void DeviceProcess::LeaveTestMode(DeviceMemory& memory, DeviceMemory& status)
{
    if (!m_test)
        return;

    Alarms alarms(m_logs, memory, status);
    // This outcome stands unless a stroke has begun or a test without a stroke had no air.
    Outcome outcome = m_test->IsRecorded() ? Completed : Aborted;
    StrokeTest* const stroke = m_test->GetStroke();
    if (stroke && stroke->HasBegun()) {
        // `Finish` gives the result code that decides the outcome. An aborted stroke is recorded
        // too, but only a failed one raises the alarm.
        const StrokeRecord record = stroke->Finish(m_valve.GetPosition());
        m_logs.AddTest(record, m_test->IsBaseline(), memory);
        outcome = record.resultCode == StrokeTest::Passed    ? Completed
                  : record.resultCode == StrokeTest::Aborted ? Aborted
                                                             : Failed;
        if (outcome == Failed)
            alarms.Raise(Alarm::PartialStrokeTestFailed);
    } else if (!stroke && !faults.hasAir) {
        outcome = Failed;
        alarms.Raise(Alarm::DiagnosisFailed);
    }
    // The log needs the function's number, so the test can be discarded only afterwards.
    m_logs.Log(DeviceLogs::FunctionEnded, Event(m_test->GetFunction(), outcome), memory);
    m_test.reset();
    m_activity = Activity::None;
    ShowActivity(status);
}

// A calibration is dropped without `Finish`, so the former settings stay. The interrupted function
// gets no end entry in the log.
void DeviceProcess::LosePower(DeviceMemory& status)
{
    m_calibration.reset();
    m_test.reset();
    ShowActivity(status);
    BeginOccupation(Activity::Restarting);
}

void DeviceProcess::EndActivity(DeviceMemory& memory, DeviceMemory& status)
{
    m_activity = Activity::None;
    // Restarts, self-tests and other occupations leave nothing to store.
    if (!m_calibration)
        return;

    Alarms alarms(m_logs, memory, status);
    // `Finish` must run before the reset, as it reads the run's measurements. It returns false
    // when the valve has moved too little.
    const bool isCalibrated = m_calibration->Finish(memory, faults);
    m_calibration.reset();
    if (isCalibrated) {
        alarms.Clear(Alarm::NotCalibrated);
        alarms.Clear(Alarm::CalibrationFailed);
    } else {
        alarms.Raise(Alarm::CalibrationFailed); // The former calibration stays in force.
    }
    m_logs.Log(DeviceLogs::FunctionEnded, Event(calibrationFunction, isCalibrated ? Completed : Failed), memory);
}

// Shows at most one activity, and a calibration hides a test. Alarms 6 and 7 share this byte, so
// only the activity's own bits may change.
void DeviceProcess::ShowActivity(DeviceMemory& status)
{
    std::uint8_t bit = 0;
    if (m_calibration)
        bit = CalibrationRunning;
    else if (m_test)
        bit = m_test->GetStroke() ? StrokeTestRunning : DiagnosisRunning;

    if (m_shownActivity != bit)
        status.SetBits(device_specific_status_0, m_shownActivity, false);
    // The bit is set even when it hasn't changed, so it also appears in a status that doesn't have
    // it yet. Without an activity, `bit` is 0 and this changes nothing.
    status.SetBits(device_specific_status_0, bit, true);
    m_shownActivity = bit;
}
