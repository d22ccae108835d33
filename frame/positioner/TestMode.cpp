/*
 * Leads a target along ramps to the master's set points, and samples the target and the valve's
 * position into a queue. SetPoint starts a recording, MoveTarget advances the target, and Record
 * samples whatever the last MoveTarget left, so the target has to move first in each step. For the
 * two partial stroke functions, a StrokeTest gets the same set points and positions, and its rates
 * replace the ramps.
 */
#include "frame/positioner/TestMode.h"

#include "frame/positioner/DeviceMemory.h"
#include "positioner/ParameterIds.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

using namespace ParameterIds;

enum Function : std::uint8_t
{
    PartialStroke = 2,
    PartialStrokeBaseline = 31,
};

std::int16_t ToTenths(double percent)
{
    return static_cast<std::int16_t>(std::lround(10 * percent));
}

StrokeTest::Settings ReadStrokeSettings(const DeviceMemory& memory)
{
    return {.tolerance = memory.GetValue(vDevDiagParm3D),
            .timeLimit = memory.GetValue(vDevDiagParm41),
            .riseRate = memory.GetValue(vDevDiagParm42),
            .fallRate = memory.GetValue(vDevDiagParm43)};
}

} // namespace

TestMode::TestMode(const DeviceMemory& memory, double target)
    : m_function(static_cast<std::uint8_t>(memory.GetNumber(lvTestModeFuncId))), m_target(target), m_setpoint(target)
{
    // The stroke settings are copied once here. A later ReadSettings changes the ramps and the
    // sampling, but not a running stroke test.
    if (m_function == PartialStroke || IsBaseline())
        m_stroke.emplace(ReadStrokeSettings(memory));
    ReadSettings(memory);
}

TestMode::State TestMode::GetState() const
{
    if (!m_isRecording)
        return State::Waiting;
    return IsRecorded() ? State::Recorded : State::Recording;
}

bool TestMode::IsBaseline() const
{
    return m_function == PartialStrokeBaseline;
}

void TestMode::ReadSettings(const DeviceMemory& memory)
{
    m_rampUp = memory.GetValue(lvTestModeRampUp);
    m_rampDown = memory.GetValue(lvTestModeRampDn);
    m_samplePeriod = std::chrono::milliseconds(static_cast<int>(memory.GetNumber(lvTestModeSamplePeriod)));
    m_longestRecording = static_cast<std::size_t>(memory.GetNumber(lvTestModeMaxSamples));
}

void TestMode::SetPoint(double setpoint, double position)
{
    if (m_stroke)
        m_stroke->SetPoint(setpoint, position);
    m_setpoint = setpoint;
    m_isRecording = true;
    m_samples.clear();
    m_sampleCount = 0;
    m_sinceSample = {};
}

double TestMode::GetRampRate() const
{
    const bool isRising = m_setpoint > m_target;
    if (m_stroke)
        return m_stroke->IsRamped() ? m_stroke->GetRate(isRising) : 0;
    return isRising ? m_rampUp : m_rampDown;
}

double TestMode::MoveTarget(double seconds)
{
    const double rate = GetRampRate();
    const double longestWay = rate * seconds;
    // A rate of 0 means a jump, else the target would never arrive. At 10 percent per second and
    // steps of 0.1 s, a target at 50 moves to 51, and one at 59.5 lands exactly on a set point of
    // 60.
    if (rate == 0 || std::abs(m_setpoint - m_target) <= longestWay)
        m_target = m_setpoint;
    else
        m_target += std::copysign(longestWay, m_setpoint - m_target);
    return m_target;
}

void TestMode::Record(double position, std::chrono::milliseconds duration, const DeviceFaults& faults)
{
    if (m_stroke)
        m_stroke->Follow(position, std::chrono::duration<double>(duration).count(), faults);

    if (!m_isRecording || IsRecorded())
        return;
    m_sinceSample += duration;
    // A long step can owe several samples, which then share the same values. With a period of 100
    // ms, a step of 250 ms gives two and keeps 50 ms.
    while (!IsRecorded() && m_sinceSample >= m_samplePeriod) {
        m_sinceSample -= m_samplePeriod;
        m_samples.push_back({ToTenths(m_target + faults.targetError), ToTenths(position)});
        // This counts the samples taken, not those still queued, so reading them doesn't prolong
        // the recording.
        ++m_sampleCount;
    }
}

std::optional<TestMode::Sample> TestMode::TakeSample()
{
    if (m_samples.empty())
        return std::nullopt;
    const Sample sample = m_samples.front();
    m_samples.pop_front();
    return sample;
}
