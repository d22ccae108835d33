#include "positioner/methods/ValveTest.h"

#include "device_model/ITestResposneCallback.h"
#include "interfaces/DTMNotification.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/DeviceLock.h"
#include "positioner/methods/DeviceStatus.h"
#include "runtime/BaseException.h"

#include <algorithm>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

constexpr std::int32_t switchTestMode = 137;
constexpr std::int32_t enter = 1;
constexpr std::int32_t writeSettings = 139;
constexpr std::int32_t writeSetPoint = 140;
constexpr std::int32_t readSamples = 141;
constexpr std::int32_t readStatus = 48;
constexpr std::int32_t acknowledge = 1;

constexpr int samplePeriod = 100; // ms
constexpr std::chrono::milliseconds longestPause = 30s;

} // namespace

void CValveTest::Confirm(std::u16string_view question)
{
    if (m_window)
        m_window->AcknowledgeMessageWithCancel(question);
}

void CValveTest::ShowMessage(std::u16string_view message)
{
    if (m_window)
        m_window->AcknowledgeMessage(message);
}

void CValveTest::ShowEnd(std::u16string_view reason)
{
    if (m_window)
        m_window->AcknowledgeMessage(reason);
    else
        m_library.Acknowledge(reason);
}

void CValveTest::Wait(std::chrono::seconds duration)
{
    m_library.ThrowIfCancelled();
    if (m_window)
        m_window->Wait(duration);
}

void CValveTest::ShowFailure(TextKey reason)
{
    if (!m_isDeviceStuck)
        ShowEnd(GetLanguageText(reason));
}

void CValveTest::SetPositionAxis(double minimum, double maximum)
{
    m_library.ValueAssign(lvStepTpAxisMinVal, minimum);
    m_library.ValueAssign(lvStepTpAxisMaxVal, maximum);
    m_library.ValueAssign(lvStepApAxisMinVal, minimum);
    m_library.ValueAssign(lvStepApAxisMaxVal, maximum);
}

void CValveTest::ShowPositionAxis()
{
    if (m_window)
        m_window->SendYAxisInfo(m_library.GetDataSet());
}

void CValveTest::SetTimeAxis(double length, double samples)
{
    constexpr double increment = samplePeriod / 1000.0;
    m_library.ValueAssign(vStepWaveformInc, increment);
    m_library.ValueAssign(vStepTestAxisView, length);
    m_library.ValueAssign(vStepTestNumOfPoint, samples);
    if (m_window)
        m_window->SendXAxisInfo(increment, 0, length);
}

double CValveTest::GetSetting(std::int32_t id, double lowest, double highest)
{
    const double value = m_library.GetValue(id);
    const bool isPossible = value >= lowest && value <= highest; // It may not be a number.
    return isPossible ? value : throw CValveTestFailure(TextKey{u"VALVE_TEST_WRONG_SETTING"});
}

bool CValveTest::IsDeviceBusy(std::u16string_view message)
{
    for (int i = 0; i < 3; ++i) {
        if (m_library.GetAdditionalStatus()[0] & anyFunctionRunning) {
            ShowEnd(message);
            return true;
        }
        Wait(1s);
    }
    return false;
}

void CValveTest::SetUp(std::uint8_t function, double rampUp, double rampDown)
{
    constexpr int setpointVariable = 6;
    constexpr int recordedVariables[] = {4, 0, 250, 250}; // The target and the actual position
    m_library.ValueAssign(lvTestModeFuncId, function);
    m_library.ValueAssign(lvTestModeCtrlVarCode, setpointVariable);
    m_library.ValueAssign(lvTestSyncTicks, 0);
    m_library.ValueAssign(lvTestModeRampUp, rampUp);
    m_library.ValueAssign(lvTestModeRampDn, rampDown);
    std::int32_t id = lvStepVariableCode_0;
    for (const int variable : recordedVariables)
        m_library.ValueAssign(id++, variable);
    m_library.ValueAssign(lvTestModeSamplePeriod, samplePeriod);
}

void CValveTest::WriteSettings(std::size_t samples)
{
    m_library.ValueAssign(lvTestModeMaxSamples, static_cast<double>(samples));
    Send(writeSettings);
}

void CValveTest::SetPoint(std::int32_t setpoint, std::size_t syncTicks)
{
    Wait(0s); // The window may have been closed since the last wait.
    m_library.ValueAssign(lvCtrlValue, setpoint);
    m_library.ValueAssign(lvTestSyncTicks, static_cast<double>(syncTicks));
    Send(writeSetPoint);
    m_hasMovedValve = true;
    m_lastSample = GetClock().Now();
}

std::span<const CValveTest::Sample> CValveTest::ReadSamples()
{
    Exchange(readSamples);
    const double answered = m_lastStatus.responseCode == 0 ? m_library.GetDeviceValue(lvCollectionCnt) : 0;
    const auto count = static_cast<std::size_t>(std::clamp(answered, 0.0, static_cast<double>(m_samples.size())));
    for (std::size_t i = 0; i < count; ++i) {
        const auto offset = static_cast<std::int32_t>(i);
        m_samples[i] = {static_cast<std::int32_t>(m_library.GetDeviceValue(lvReadTrendData0_0 + offset)),
                        static_cast<std::int32_t>(m_library.GetDeviceValue(lvReadTrendData1_0 + offset))};
    }
    if (count > 0)
        m_lastSample = GetClock().Now();
    else if (GetClock().Now() - m_lastSample > longestPause)
        throw CValveTestFailure(TextKey{u"fStepTest_14"});
    else
        Wait(0s); // Otherwise a closed window would not be noticed.
    return std::span(m_samples).first(count);
}

void CValveTest::Draw(const Sample& sample)
{
    m_library.ThrowIfCancelled();
    if (m_window)
        m_window->SendTestResponseData(sample.target * 0.1, sample.position * 0.1);
}

void CValveTest::DrawSamples(std::size_t count)
{
    while (count > 0) {
        const auto samples = ReadSamples();
        for (const Sample& sample : samples.first(std::min(samples.size(), count))) {
            Draw(sample);
            --count;
        }
    }
}

bool CValveTest::HasDeviceFailed()
{
    constexpr std::uint8_t testFailed = 0x01;
    if (!m_lastStatus.HasMoreStatus())
        return false;
    if (m_library.GetAdditionalStatus()[2] & testFailed)
        return true;
    m_lastStatus = m_library.Send(readStatus, acknowledge);
    return false;
}

void CValveTest::Send(std::int32_t command)
{
    Exchange(command);
    ThrowIfRefused(command);
}

void CValveTest::Exchange(std::int32_t command)
{
    EndIfInterrupted();
    NoteAnswer(m_library.Send(command));
}

void CValveTest::NoteAnswer(CommandStatus status)
{
    m_lastStatus = status;
    EndIfInterrupted();
}

void CValveTest::EndIfInterrupted() const
{
    if (m_states && m_states->MayHaveEnded())
        throw CValveTestFailure(TextKey{u"fStepTest_14"});
}

void CValveTest::ThrowIfRefused(std::int32_t command)
{
    if (m_library.IsRefused(command, m_lastStatus))
        throw CValveTestFailure(m_refusal);
}

void CTestModeScope::Enter()
{
    CHARTBuiltInLibrary& library = m_test.GetLibrary();
    const auto [lockCommand, lockAnswer] = LockDevice(library, m_states);
    m_test.NoteAnswer(lockAnswer);
    m_test.ThrowIfRefused(lockCommand);

    // Somebody may have started a function before the device was locked.
    if (library.GetAdditionalStatus()[0] & anyFunctionRunning)
        throw CValveTestFailure(m_test.m_refusal);
    m_test.EndIfInterrupted();
    m_test.NoteAnswer(m_states.Begin(switchTestMode, enter, {switchTestMode}));
    m_test.ThrowIfRefused(switchTestMode);
}

CTestModeScope::~CTestModeScope()
{
    m_test.m_wasInterrupted = m_states.MayHaveEnded();
    m_test.m_isDeviceStuck = !m_states.End();
    m_test.m_states = nullptr;
}
