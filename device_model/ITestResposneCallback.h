#pragma once

#include <chrono>
#include <string_view>

class IVirtualMemory;

/// Shows a running graph test: its questions to the user, and the valve's response in the window that draws it.
///
/// When the window is closed, the next call throws a `CBaseException`, which ends the test. Only the dialogs go on
/// waiting for the user. When the test is cancelled, these calls don't notice, so the test must check for it.
class ITestResposneCallback
{
public:
    virtual ~ITestResposneCallback() = default;

    /// Throws a `CBaseException` when the user cancels.
    virtual void AcknowledgeMessageWithCancel(std::u16string_view message) = 0;
    virtual void AcknowledgeMessage(std::u16string_view message) = 0;
    virtual void Wait(std::chrono::seconds duration) = 0;

    /// Sends the limits of the time axis in seconds, and the time between two samples.
    virtual void SendXAxisInfo(double increment, double minimum, double maximum) = 0;
    /// Sends the limits of the other axes, which are parameters of the data set.
    virtual void SendYAxisInfo(const IVirtualMemory& dataSet) = 0;
    /// Sends one sample: the target position and the actual position, in percent.
    virtual void SendTestResponseData(double targetPosition, double actualPosition) = 0;
};
