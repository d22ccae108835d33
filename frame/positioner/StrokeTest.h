#pragma once

#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/DeviceLogs.h"
#include "frame/positioner/TurnDetector.h"

#include <cstdint>
#include <optional>

/// Judges a partial stroke test as the device does: by the set points that it is given, and by where the valve is.
/// Positions are percent, times seconds.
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
        /// For each movement.
        double timeLimit;
        double riseRate;
        double fallRate;
    };
    explicit StrokeTest(const Settings& settings) : m_settings(settings) {}

    /// A set point that is given again holds the valve where it is.
    void SetPoint(double setpoint, double position);
    void Follow(double position, double seconds, const DeviceFaults& faults);

    /// The test begins at its first set point at once, and only then moves by the ramps.
    bool IsRamped() const { return m_setpointCount > 1; }
    double GetRate(bool isRising) const { return isRising ? m_settings.riseRate : m_settings.fallRate; }

    bool HasBegun() const { return m_setpointCount > 0; }
    /// Why it has failed before its end; 0 as long as it hasn't.
    std::uint16_t GetFailure() const { return m_failure; }

    /// Call it when the master has ended the test.
    StrokeRecord Finish(double position);

private:
    bool IsHolding() const { return m_setpointCount == 1 || m_isRepeated; }
    bool IsStroke() const { return m_strokeNumber == 1 && !m_isRepeated; }
    void JudgeHold(double position);

    const Settings m_settings;
    int m_setpointCount = 0;
    double m_setpoint = 0;
    /// Counts the movements after the first set point.
    int m_strokeNumber = 0;
    bool m_isRepeated = false;
    double m_time = 0;
    double m_start = 0;
    std::optional<TurnDetector> m_holdTurns;
    int m_turnCount = 0;

    std::optional<double> m_deadTime;
    std::optional<double> m_responseTime;
    bool m_isOutOfTolerance = false;
    std::uint16_t m_failure = 0;
};
