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
/// Another thread reports 0 at the start, then a higher number at every interval. At the end it reports 100, which
/// hides the progress.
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

    /// The notification must outlive the ticker. `onCompletion` is called when a timed run has reached its duration. A
    /// later call replaces all three, even during a run.
    void Initialize(IDTMNotification& notification, std::function<void()> onCompletion, bool show);
    void Terminate();

    // These throw a `CBaseException` before `Initialize`. During a run, they return false and change nothing.

    /// Adds the step at every interval, and starts again after 100.
    bool RunProgress(std::chrono::milliseconds interval, std::int16_t percentStep, Text title);
    /// Reports how much of the duration has passed. Returns false for a negative duration.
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
