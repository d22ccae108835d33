#pragma once

#include "platform/threads/Waitable.h"

namespace Threading {

/// Sends a signal from one thread to others.
class CEvent : public Waitable
{
public:
    enum class Mode
    {
        /// The signal ends one wait only.
        AutoReset,
        /// The signal ends all waits until `Reset`.
        ManualReset,
    };

    explicit CEvent(Mode mode, bool isSignalled = false) : m_mode(mode), m_isSignalled(isSignalled) {}

    void Set()
    {
        const std::lock_guard lock(m_lock);
        m_isSignalled = true;
        WakeWaiters();
    }
    void Reset()
    {
        const std::lock_guard lock(m_lock);
        m_isSignalled = false;
    }

protected:
    bool TakeSignal() override
    {
        const bool wasSignalled = m_isSignalled;
        if (m_mode == Mode::AutoReset)
            m_isSignalled = false;
        return wasSignalled;
    }
    bool HasSignal() override { return m_isSignalled; }

private:
    const Mode m_mode;
    bool m_isSignalled;
};

} // namespace Threading
