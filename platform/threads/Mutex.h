#pragma once

#include "platform/threads/Clock.h"
#include "platform/threads/Waitable.h"

#include <cstdint>
#include <memory>

namespace Threading {

/// Locks for one thread, which may take the mutex again. The mutex is free when its owner has ended.
class CMutex : public Waitable
{
public:
    /// Returns whether the calling thread has the mutex now.
    bool Wait(std::chrono::milliseconds timeout);

    /// Undoes one `Wait`. Does nothing when the calling thread doesn't own the mutex.
    void Release();

protected:
    bool TakeSignal() override;
    bool HasSignal() override;

private:
    std::shared_ptr<Apartment> m_owner;
    std::uint32_t m_depth = 0;
};

} // namespace Threading
