#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/TemporaryStates.h"

#include <array>
#include <chrono>
#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string_view>

class ITestResposneCallback;

/// Says that a test has failed. The device has refused or ended it, or a setting is wrong.
class CValveTestFailure : public std::runtime_error
{
public:
    /// The reason is shown to the user.
    explicit CValveTestFailure(TextKey reason) : std::runtime_error("The valve test has failed"), m_reason(reason) {}
    TextKey GetReason() const { return m_reason; }

private:
    TextKey m_reason;
};

/// Does what all tests have in common that move the valve and draw its response. In its test mode, the device follows
/// their set points and records samples.
///
/// Without a window, a test asks no questions and draws nothing. All tests end when the method is cancelled.
class CValveTest
{
public:
    /// `refusal` tells the user that the device has refused the test.
    CValveTest(CHARTBuiltInLibrary& library, ITestResposneCallback* window, TextKey refusal)
        : m_library(library), m_window(window), m_refusal(refusal)
    {
    }

    /// Runs the test, and tells the user when it fails. All other exceptions reach the caller. If the device can't be
    /// taken out of the test, the user is told only that.
    template <typename Work>
    void Run(Work work)
    try {
        if (m_library.IsStatusSimulated())
            throw CValveTestFailure(TextKey{u"STATUS_IS_SIMULATED"});
        work();
    } catch (const CValveTestFailure& failure) {
        ShowFailure(failure.GetReason());
    } catch (const CBuiltInAbortException&) {
        if (m_wasInterrupted) // It is the same to the user whichever answer was lost.
            ShowFailure(TextKey{u"fStepTest_14"});
        else if (!m_isDeviceStuck)
            throw;
    }

    // The window

    void Confirm(std::u16string_view question);
    void ShowMessage(std::u16string_view message);
    void Wait(std::chrono::seconds duration);
    /// Tells the user why the test has ended, even without a window.
    void ShowEnd(std::u16string_view reason);

    /// Both limits are in percent.
    void SetPositionAxis(double minimum, double maximum);
    void ShowPositionAxis();
    /// `length` is in seconds, and `samples` is the number of samples in that time.
    void SetTimeAxis(double length, double samples);

    /// Returns a number that the user has chosen. The test fails when it is outside the limits, as the valve would
    /// follow any value.
    double GetSetting(std::int32_t id, double lowest, double highest);

    // The device

    /// Returns whether the device is running a calibration or a test. If so, it has shown the message to the user.
    bool IsDeviceBusy(std::u16string_view message);

    /// The rates of the ramps are whole numbers, in tenths of a percent per second for a trace. 0 means a step.
    void SetUp(std::uint8_t function, double rampUp = 0, double rampDown = 0);
    /// Sets how many samples the device records after each set point.
    void WriteSettings(std::size_t samples);
    /// The set point is in tenths of a percent.
    void SetPoint(std::int32_t setpoint, std::size_t syncTicks = 0);
    /// Returns whether the device has accepted a set point.
    bool HasMovedValve() const { return m_hasMovedValve; }

    /// Both values are in tenths of a percent.
    struct Sample
    {
        std::int32_t target;
        std::int32_t position;
    };
    /// Returns the samples since the last call. The test fails when no more arrive, as a device that has lost its power
    /// also leaves the test mode.
    std::span<const Sample> ReadSamples();
    void Draw(const Sample& sample);
    /// Draws this many samples, and waits until they have arrived.
    void DrawSamples(std::size_t count);

    /// Returns whether the device reports a failed test. Acknowledges all its other reports.
    bool HasDeviceFailed();

    /// Throws a `CValveTestFailure` when the device refuses the command.
    void Send(std::int32_t command);

    /// Returns whether the device is still in the test.
    bool IsDeviceStuck() const { return m_isDeviceStuck; }

    CHARTBuiltInLibrary& GetLibrary() { return m_library; }

private:
    friend class CTestModeScope;

    void ShowFailure(TextKey reason);
    /// Throws a `CValveTestFailure` when the device may have restarted, as this ends its test mode. Somebody else may
    /// already work with it.
    void EndIfInterrupted() const;
    void Exchange(std::int32_t command);
    void NoteAnswer(CommandStatus status);
    void ThrowIfRefused(std::int32_t command);

    CHARTBuiltInLibrary& m_library;
    ITestResposneCallback* const m_window;
    const TextKey m_refusal;
    CommandStatus m_lastStatus;
    bool m_hasMovedValve = false;
    bool m_isDeviceStuck = false;
    bool m_wasInterrupted = false;
    /// This is null unless the device is in the test.
    const CTemporaryStates* m_states = nullptr;
    std::array<Sample, 10> m_samples{};
    /// This is the time of the last sample or set point.
    std::chrono::milliseconds m_lastSample{};
};

/// Locks the device and switches it to the test mode. Undoes both at the end of the scope, even after an exception.
class CTestModeScope
{
public:
    explicit CTestModeScope(CValveTest& test)
        : m_test(test), m_states(test.GetLibrary(), TextKey{u"VALVE_TEST_NOT_ENDED"})
    {
        m_test.m_states = &m_states;
    }
    ~CTestModeScope();
    CTestModeScope(const CTestModeScope&) = delete;
    CTestModeScope& operator=(const CTestModeScope&) = delete;

    void Enter();

private:
    CValveTest& m_test;
    CTemporaryStates m_states;
};
