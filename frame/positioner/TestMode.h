#pragma once

#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/StrokeTest.h"

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>

class DeviceMemory;

/// The mode in which a master moves the valve along set points of its own, and records how it follows.
class TestMode
{
public:
    /// The valve stays at its target until there is a set point.
    TestMode(const DeviceMemory& memory, double target);

    /// Takes the ramps and the number of samples that the memory holds.
    void ReadSettings(const DeviceMemory& memory);
    /// Begins a new recording.
    void SetPoint(double setpoint, double position);

    /// Moves the target along its ramp, and returns it.
    double MoveTarget(double seconds);
    /// Takes the samples that are due.
    void Record(double position, std::chrono::milliseconds duration, const DeviceFaults& faults);

    /// In tenths of a percent.
    struct Sample
    {
        std::int16_t target;
        std::int16_t position;
    };
    /// The oldest sample that nobody has read.
    std::optional<Sample> TakeSample();

    enum class State
    {
        None,
        Waiting,
        Recording,
        Recorded,
    };
    State GetState() const;

    std::uint8_t GetFunction() const { return m_function; }
    bool IsBaseline() const;
    /// Null for all but partial stroke tests.
    StrokeTest* GetStroke() { return m_stroke ? &*m_stroke : nullptr; }
    /// Whether there are as many samples as the master wanted.
    bool IsRecorded() const { return m_isRecording && m_sampleCount >= m_longestRecording; }

private:
    /// Percent per second; 0 for a step.
    double GetRampRate() const;

    const std::uint8_t m_function;
    std::optional<StrokeTest> m_stroke;

    double m_target;
    double m_setpoint;
    double m_rampUp = 0;
    double m_rampDown = 0;

    bool m_isRecording = false;
    std::chrono::milliseconds m_samplePeriod{};
    std::size_t m_longestRecording = 0;
    std::chrono::milliseconds m_sinceSample{};
    std::size_t m_sampleCount = 0;
    std::deque<Sample> m_samples;
};
