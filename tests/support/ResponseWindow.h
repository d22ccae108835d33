#pragma once

#include "device_model/ITestResposneCallback.h"
#include "platform/text/Utf8.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Draws what it is sent, as the window of the valve tests does, and has a user who agrees to everything.
class ResponseWindow final : public ITestResposneCallback
{
public:
    std::vector<std::string> messages;
    std::vector<double> targets;
    std::vector<double> positions;
    double length = 0;
    bool isConfirmed = true;
    /// Whenever the test turns to the window. The test ends when this throws.
    std::function<void()> onCall = [] {};

    /// The user closes it.
    [[noreturn]] static void Close() { throw CBaseException(SourceLocation(u"Window"), u"Closed", Text()); }

    void AcknowledgeMessageWithCancel(std::u16string_view message) override
    {
        onCall();
        messages.push_back(ToUtf8(message));
        if (!isConfirmed)
            throw CBaseException(SourceLocation(u"Window"), u"Cancelled", Text());
    }
    void AcknowledgeMessage(std::u16string_view message) override { messages.push_back(ToUtf8(message)); }
    void Wait(std::chrono::seconds duration) override
    {
        onCall();
        GetClock().Sleep(duration);
    }
    void SendXAxisInfo(double, double, double maximum) override
    {
        onCall();
        length = maximum;
    }
    void SendYAxisInfo(const IVirtualMemory&) override { onCall(); }
    void SendTestResponseData(double target, double position) override
    {
        targets.push_back(target);
        positions.push_back(position);
        onCall();
    }
};
