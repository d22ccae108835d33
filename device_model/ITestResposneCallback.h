#pragma once

#include <chrono>
#include <string_view>

class IVirtualMemory;

/// What a graph test needs of the user and of the window that draws the valve's response while the test runs.
///
/// Each call throws a `CBaseException` once the window is closed, which ends the test. The dialogs wait for the user
/// instead. Nothing here hears of a cancel: the test itself looks for one.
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
