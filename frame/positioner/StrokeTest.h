#pragma once

#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/DeviceLogs.h"
#include "frame/positioner/TurnDetector.h"

#include <cstdint>
#include <optional>

/// Judges a partial stroke test as the device does, by the set points and the positions of the valve. Positions are in
/// percent, and times in seconds.
class StrokeTest
{
public:
    enum Result : std::uint16_t
    {
        Passed = 1,
        TimeOut = 2,
        OutOfTolerance = 3,
        Aborted = 4,
        Hunting = 5,
        AbnormalShutdown = 6,
    };

    struct Settings
    {
        double tolerance;
        /// Each movement must end within this time.
        double timeLimit;
        double riseRate;
        double fallRate;
    };
    explicit StrokeTest(const Settings& settings) : m_settings(settings) {}

    /// Sets the next target. Repeating a set point holds the valve there.
    void SetPoint(double setpoint, double position);
    void Follow(double position, double seconds, const DeviceFaults& faults);

    /// Returns false for the first set point. The valve goes there at once, and follows the ramps only afterwards.
    bool IsRamped() const { return m_setpointCount > 1; }
    double GetRate(bool isRising) const { return isRising ? m_settings.riseRate : m_settings.fallRate; }

    bool HasBegun() const { return m_setpointCount > 0; }
    /// Returns why the test has failed before its end, or 0.
    std::uint16_t GetFailure() const { return m_failure; }

    /// Call it when the master ends the test.
    StrokeRecord Finish(double position);

private:
    bool IsHolding() const { return m_setpointCount == 1 || m_isRepeated; }
    void JudgeHold(double position);

    const Settings m_settings;
    int m_setpointCount = 0;
    double m_setpoint = 0;
    /// Counts the movements after the first set point.
    int m_strokeNumber = 0;
    bool m_isRepeated = false;
    /// Since the last movement began, and where that was.
    double m_time = 0;
    double m_start = 0;
    std::optional<TurnDetector> m_holdTurns;
    int m_turnCount = 0;

    std::optional<double> m_deadTime;
    std::optional<double> m_responseTime;
    bool m_isOutOfTolerance = false;
    std::uint16_t m_failure = 0;
};
