#include "frame/positioner/StrokeTest.h"

#include <cmath>

namespace {

/// The valve has left its start at the distance `startZone`, and has arrived within `endZone` of the target.
constexpr double startZone = 0.5;
constexpr double endZone = 2;

constexpr double smallestTurn = 0.5;
constexpr int mostTurns = 5;

} // namespace

void StrokeTest::SetPoint(double setpoint, double position)
{
    if (IsHolding())
        JudgeHold(position);

    m_isRepeated = m_setpointCount > 0 && setpoint == m_setpoint;
    if (m_setpointCount > 0 && !m_isRepeated)
        ++m_strokeNumber;
    ++m_setpointCount;
    m_setpoint = setpoint;
    if (!m_isRepeated) { // else the valve may still be on its way
        m_time = 0;
        m_start = position;
    }
    m_holdTurns.emplace(position);
    m_turnCount = 0;
}

void StrokeTest::JudgeHold(double position)
{
    m_isOutOfTolerance |= std::abs(position - m_setpoint) > m_settings.tolerance;
}

void StrokeTest::Follow(double position, double seconds, const DeviceFaults& faults)
{
    if (!HasBegun() || m_failure != 0)
        return;

    m_time += seconds;
    const double distance = std::abs(position - m_setpoint);
    if (m_strokeNumber == 1) {
        if (!m_deadTime && std::abs(position - m_start) >= startZone)
            m_deadTime = m_time;
        if (!m_responseTime && distance <= endZone)
            m_responseTime = m_time;
    }
    if (IsHolding() && m_holdTurns->HasTurned(position, smallestTurn))
        ++m_turnCount;

    if (!faults.hasAir)
        m_failure = AbnormalShutdown;
    else if (faults.stopInput != DeviceFaults::StopInput::None)
        m_failure = static_cast<std::uint16_t>(faults.stopInput);
    else if (m_turnCount > mostTurns)
        m_failure = Hunting;
    // A valve that rests slightly off its target counts as arrived. Its tolerance is judged separately.
    else if (!m_isRepeated && m_time >= m_settings.timeLimit && distance > 2 * m_settings.tolerance)
        m_failure = TimeOut;
}

StrokeRecord StrokeTest::Finish(double position)
{
    // A complete test ends with holding the valve after its way back.
    const bool isComplete = m_strokeNumber == 2 && m_isRepeated;
    if (isComplete)
        JudgeHold(position);

    std::uint16_t result = Passed;
    if (m_failure != 0)
        result = m_failure;
    else if (!isComplete)
        result = Aborted;
    else if (m_isOutOfTolerance)
        result = OutOfTolerance;
    return {.responseTime = std::round(10 * m_responseTime.value_or(m_settings.timeLimit)),
            .deadTime = std::round(10 * m_deadTime.value_or(m_settings.timeLimit)),
            .resultCode = result};
}
