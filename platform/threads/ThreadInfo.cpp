#include "platform/threads/ThreadInfo.h"

#include <system_error>
#include <thread>
#include <utility>

namespace Threading {

struct ThreadInfo::Thread
{
    /// The thread shares this event, as it may outlive this object.
    std::shared_ptr<CEvent> end = std::make_shared<CEvent>(CEvent::Mode::ManualReset);
    std::thread thread;

    ~Thread()
    {
        if (!thread.joinable())
            return;
        if (end->TryTake())
            thread.join(); // The thread ends in a moment, and joining it frees its memory.
        else
            thread.detach();
    }
};

ThreadInfo ThreadInfo::Start(std::function<void()> function)
{
    auto started = std::make_shared<Thread>();
    try {
        started->thread = std::thread([function = std::move(function), end = started->end]() mutable noexcept {
            std::exchange(function, nullptr)(); // This releases what the function holds before the end is signalled.
            end->Set();
        });
    } catch (const std::system_error&) {
        return {};
    }
    ThreadInfo info;
    info.m_thread = std::move(started);
    return info;
}

Waitable& ThreadInfo::GetHandle() const
{
    return *m_thread->end;
}

void ThreadInfo::Close()
{
    m_thread = nullptr;
}

} // namespace Threading
