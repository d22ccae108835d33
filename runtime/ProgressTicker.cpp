#include "runtime/ProgressTicker.h"

#include "interfaces/DTMNotification.h"
#include "platform/text/Format.h"
#include "platform/threads/Wait.h"
#include "runtime/BaseException.h"
#include "runtime/ThreadRunner.h"

#include <algorithm>
#include <utility>

using std::chrono::milliseconds;

void CProgressTicker::Initialize(IDTMNotification& notification, std::function<void()> onCompletion, bool show)
{
    const std::lock_guard lock(m_lock);
    m_notification = &notification;
    m_onCompletion = std::move(onCompletion);
    m_show = show;
    if (m_state == State::NotInitialized)
        m_state = State::Idle;
}

void CProgressTicker::Terminate()
{
    Stop();
    const std::lock_guard lock(m_lock);
    m_state = State::NotInitialized;
}

bool CProgressTicker::RunProgress(milliseconds interval, std::int16_t percentStep, Text title)
{
    if (percentStep > 100) {
        throw CBaseException(ErrorCode::InvalidArgument, Format(u"dwPercentStep=%d", percentStep));
    }
    return Start(std::move(title), [=, this] { RunStepwise(interval, percentStep); });
}

bool CProgressTicker::RunProgress(milliseconds interval, milliseconds duration, Text title)
{
    return duration >= milliseconds::zero() && Start(std::move(title), [=, this] { RunTimed(interval, duration); });
}

bool CProgressTicker::Start(Text title, std::function<void()> run)
{
    const std::lock_guard lock(m_lock);
    if (m_state == State::NotInitialized)
        throw CBaseException(SourceLocation(u"CProgressTicker::RunProgress"), ErrorCode::NotInitialized);
    if (m_state == State::Running)
        return false;

    m_title = std::move(title);
    m_stop.Reset();
    m_thread = Threading::CThreadRunner::Start([this, run = std::move(run)] { Run(run); });
    if (!m_thread.IsValid())
        return false;
    m_state = State::Running;
    return true;
}

CProgressTicker::State CProgressTicker::Stop()
{
    std::unique_lock lock(m_lock);
    const Threading::ThreadInfo thread = m_thread;
    m_stop.Set();
    lock.unlock();
    if (thread.IsValid())
        WaitForHandlePumping(thread.GetHandle());
    return GetState();
}

CProgressTicker::State CProgressTicker::GetState() const
{
    const std::lock_guard lock(m_lock);
    return m_state;
}

void CProgressTicker::Run(const std::function<void()>& steps)
{
    Report(0);
    try {
        steps();
    } catch (...) {
        LogCurrentException({});
    }
    Report(100, false);

    const std::lock_guard lock(m_lock);
    m_state = State::Idle;
}

void CProgressTicker::RunStepwise(milliseconds interval, std::int32_t percentStep)
{
    for (std::int32_t percent = 0; !WaitForHandlePumping(m_stop, interval);) {
        percent = std::min(percent + percentStep, 100);
        Report(percent);
        if (percent == 100)
            percent = 0;
    }
}

void CProgressTicker::RunTimed(milliseconds interval, milliseconds duration)
{
    const milliseconds start = GetClock().Now();
    milliseconds elapsed{};
    while (!WaitForHandlePumping(m_stop, std::min(interval, duration - elapsed))) {
        elapsed = GetClock().Now() - start;
        if (elapsed >= duration) {
            Complete();
            return;
        }
        Report(static_cast<std::int32_t>((elapsed * 100 + duration / 2) / duration));
    }
}

void CProgressTicker::Complete()
{
    std::unique_lock lock(m_lock);
    const std::function<void()> onCompletion = m_onCompletion;
    lock.unlock();
    if (onCompletion)
        onCompletion();
}

void CProgressTicker::Report(std::int32_t percent, bool isRunning)
{
    std::unique_lock lock(m_lock);
    IDTMNotification& notification = *m_notification;
    const Text title = m_title;
    const bool show = m_show && isRunning;
    lock.unlock();
    notification.SignalProgress(title, percent, show);
}
