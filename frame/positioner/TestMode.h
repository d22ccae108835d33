#pragma once

#include "frame/positioner/DeviceFaults.h"
#include "frame/positioner/StrokeTest.h"

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>

class DeviceMemory;

/// Simulates the mode in which the valve follows a master's own set points, while the device records its movement.
class TestMode
{
public:
    /// The valve stays at `target` until the first set point.
    TestMode(const DeviceMemory& memory, double target);

    /// Reads the ramps and the number of samples from the memory.
    void ReadSettings(const DeviceMemory& memory);
    /// Begins a new recording.
    void SetPoint(double setpoint, double position);

    /// Moves the target along its ramp, and returns it.
    double MoveTarget(double seconds);
    /// Takes the samples that are due.
    void Record(double position, std::chrono::milliseconds duration, const DeviceFaults& faults);

    /// Positions are in tenths of a percent.
    struct Sample
    {
        std::int16_t target;
        std::int16_t position;
    };
    /// Returns the oldest unread sample.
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
    /// Returns null when another test is running.
    StrokeTest* GetStroke() { return m_stroke ? &*m_stroke : nullptr; }
    /// Returns whether all samples that the master asked for are recorded.
    bool IsRecorded() const { return m_isRecording && m_sampleCount >= m_longestRecording; }

private:
    /// Returns the rate in percent per second, or 0 for a step.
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
