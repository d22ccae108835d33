#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"

#include <array>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string_view>

class ITestResposneCallback;

/// The device has refused a test, or has given it up.
class CValveTestFailure : public std::runtime_error
{
public:
    /// For the user.
    explicit CValveTestFailure(TextKey reason) : std::runtime_error("The valve test has failed"), m_reason(reason) {}
    TextKey GetReason() const { return m_reason; }

private:
    TextKey m_reason;
};

/// What all tests have in common that move the valve and draw how it responds. The device follows their set points in
/// its test mode, and records samples.
///
/// A test without a window asks and draws nothing. All tests end when the method is cancelled.
class CValveTest
{
public:
    /// The text says that the device has refused the test.
    CValveTest(CHARTBuiltInLibrary& library, ITestResposneCallback* window, TextKey refusal)
        : m_library(library), m_window(window), m_refusal(refusal)
    {
    }

    /// Runs the test, and tells the user when it fails. All else that ends it reaches the caller.
    template <typename Work>
    void Run(Work work)
    try {
        work();
    } catch (const CValveTestFailure& failure) {
        ShowEnd(GetLanguageText(failure.GetReason()));
    }

    // The window

    void Confirm(TextKey question);
    void ShowMessage(std::u16string_view message);
    void Wait(std::chrono::seconds duration);
    /// Why there is no test, also when there is no window.
    void ShowEnd(std::u16string_view reason);

    /// In percent.
    void SetPositionAxis(double minimum, double maximum);
    void ShowPositionAxis();
    /// Seconds, and how many samples fit into them.
    void SetTimeAxis(double length, double samples);

    /// A number that the user has chosen. The test fails when it lies outside the limits, as the valve would follow it
    /// anywhere.
    double GetSetting(std::int32_t id, double lowest, double highest);

    // The device

    /// Whether it calibrates or tests itself. The user has read the message then.
    bool IsDeviceBusy(std::u16string_view message);

    /// The rates of the ramps are tenths of a percent in a second; 0 stands for steps.
    void SetUp(std::uint8_t function, double rampUp = 0, double rampDown = 0);
    /// Has the device record so many samples after each set point.
    void WriteSettings(std::size_t samples);
    /// In tenths of a percent.
    void SetPoint(std::int32_t setpoint, std::size_t syncTicks = 0);
    /// Whether the device has taken a set point.
    bool HasMovedValve() const { return m_hasMovedValve; }

    /// In tenths of a percent.
    struct Sample
    {
        std::int32_t target;
        std::int32_t position;
    };
    /// What the device has recorded since the last call. The test fails when nothing more comes: a device that was
    /// without power has left its test mode.
    std::span<const Sample> ReadSamples();
    void Draw(const Sample& sample);
    /// Waits until so many have come.
    void DrawSamples(std::size_t count);

    /// Whether the device has ended the test. What else it reports is acknowledged.
    bool HasDeviceFailed();

    /// Throws the failure when the device refuses the command.
    void Send(std::int32_t command, std::int32_t transaction = 0);

    CHARTBuiltInLibrary& GetLibrary() { return m_library; }

private:
    CHARTBuiltInLibrary& m_library;
    ITestResposneCallback* const m_window;
    const TextKey m_refusal;
    CommandStatus m_lastStatus;
    bool m_hasMovedValve = false;
    std::array<Sample, 10> m_samples{};
    /// When the last sample came, or the device was told where to move.
    std::chrono::milliseconds m_lastSample{};
};

/// Locks the device for a test and has it follow the set points of the test. Both end with the scope, whatever ends it.
class CTestModeScope
{
public:
    enum class EndOrder
    {
        LeaveTestModeFirst,
        UnlockFirst,
    };
    explicit CTestModeScope(CValveTest& test, EndOrder order = EndOrder::LeaveTestModeFirst)
        : m_test(test), m_order(order)
    {
    }
    ~CTestModeScope();
    CTestModeScope(const CTestModeScope&) = delete;
    CTestModeScope& operator=(const CTestModeScope&) = delete;

    void Enter();

private:
    /// A few times, as an answer may be lost.
    bool TrySend(std::int32_t command);
    bool RestoreLock();

    CValveTest& m_test;
    const EndOrder m_order;
    /// What the user has locked himself stays locked.
    std::uint8_t m_formerLockCode = 0;
    bool m_mustEnd = false;
};
