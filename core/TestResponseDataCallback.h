#pragma once

#include "device_model/ITestResposneCallback.h"
#include "interfaces/FdtEnumerations.h"
#include "interfaces/UpdateUI.h"

#include <atomic>

class CDTMBaseImpl;

/// Draws a graph test in the compare window, and shows its questions in the frame. It lives as long as the test.
class CTestResponseDataCallback final : public ITestResposneCallback
{
public:
    CTestResponseDataCallback(CDTMBaseImpl& instance, const std::atomic<bool>& isCompareViewOpen)
        : m_instance(instance), m_isCompareViewOpen(isCompareViewOpen)
    {
    }

    /// Returns whether a call has thrown because the user wanted the test to end.
    bool HasUserEndedTest() const { return m_hasUserEndedTest; }

    void AcknowledgeMessageWithCancel(std::u16string_view message) override;
    void AcknowledgeMessage(std::u16string_view message) override;
    void Wait(std::chrono::seconds duration) override;
    void SendXAxisInfo(double increment, double minimum, double maximum) override;
    void SendYAxisInfo(const IVirtualMemory& dataSet) override;
    void SendTestResponseData(double targetPosition, double actualPosition) override;

private:
    Fdt::PressedButton Ask(std::u16string_view message, Fdt::MessageButtons buttons);
    void Send(UpdateCode code, const Text& text);
    void ThrowExceptionIfCompareUiClosed();
    [[noreturn]] void EndTest(std::u16string_view reason);

    CDTMBaseImpl& m_instance;
    const std::atomic<bool>& m_isCompareViewOpen;
    bool m_hasUserEndedTest = false;
};
