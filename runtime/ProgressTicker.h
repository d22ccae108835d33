#pragma once

#include "platform/text/Text.h"
#include "platform/threads/Event.h"
#include "platform/threads/ThreadInfo.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <mutex>

class IDTMNotification;

/// Shows the frame a growing percentage during a task that can't measure its own progress.
///
/// A thread of its own reports 0 at the start, then at every interval, and at the end 100 with the order to hide the
/// progress.
class CProgressTicker
{
public:
    enum class State
    {
        NotInitialized,
        Idle,
        Running,
    };

    CProgressTicker() = default;
    ~CProgressTicker() { Terminate(); }
    CProgressTicker(const CProgressTicker&) = delete;
    CProgressTicker& operator=(const CProgressTicker&) = delete;

    /// The notification must outlive the ticker. The completion is called when a timed run has reached its duration.
    /// A later call replaces the three, also for a run that goes on.
    void Initialize(IDTMNotification& notification, std::function<void()> onCompletion, bool show);
    void Terminate();

    // Both throw a `CBaseException` before `Initialize`. While a run goes on, they return false and change nothing.

    /// Adds the step at every interval, and begins again after 100.
    bool RunProgress(std::chrono::milliseconds interval, std::int16_t percentStep, Text title);
    /// Reports the share of the duration that has passed. Returns false for a negative duration.
    bool RunProgress(std::chrono::milliseconds interval, std::chrono::milliseconds duration, Text title);

    /// Returns when the last report has been made.
    State Stop();
    State GetState() const;

private:
    bool Start(Text title, std::function<void()> run);
    void Run(const std::function<void()>& steps);
    void RunStepwise(std::chrono::milliseconds interval, std::int32_t percentStep);
    void RunTimed(std::chrono::milliseconds interval, std::chrono::milliseconds duration);
    void Complete();
    void Report(std::int32_t percent, bool isRunning = true);

    mutable std::mutex m_lock;
    State m_state = State::NotInitialized;
    IDTMNotification* m_notification = nullptr;
    std::function<void()> m_onCompletion;
    bool m_show = true;
    Text m_title;
    Threading::CEvent m_stop{Threading::CEvent::Mode::ManualReset};
    Threading::ThreadInfo m_thread;
};
