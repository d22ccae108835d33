#pragma once

#include <chrono>
#include <string_view>

class IVirtualMemory;

/// Shows a running graph test: its questions to the user, and the valve's response in the window that draws it.
///
/// Each call throws a `CBaseException` once the window is closed, which ends the test. The dialogs wait for the user
/// instead. These calls don't notice a cancel; the test must check for it.
class ITestResposneCallback
{
public:
    virtual ~ITestResposneCallback() = default;

    /// Throws a `CBaseException` when the user doesn't want to go on.
    virtual void AcknowledgeMessageWithCancel(std::u16string_view message) = 0;
    virtual void AcknowledgeMessage(std::u16string_view message) = 0;
    virtual void Wait(std::chrono::seconds duration) = 0;

    /// The time axis, in seconds. The increment is the time between two samples.
    virtual void SendXAxisInfo(double increment, double minimum, double maximum) = 0;
    /// The limits of the other axes are parameters of the data set.
    virtual void SendYAxisInfo(const IVirtualMemory& dataSet) = 0;
    /// One sample: the target position and the actual one, in percent.
    virtual void SendTestResponseData(double targetPosition, double actualPosition) = 0;
};
