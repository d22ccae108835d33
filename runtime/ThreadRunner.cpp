#include "runtime/ThreadRunner.h"

#include "platform/threads/Apartment.h"
#include "runtime/BaseException.h"

#include <utility>

namespace Threading {

ThreadInfo CThreadRunner::Start(std::function<void()> function)
{
    return ThreadInfo::Start([function = std::move(function)]() mutable {
        const ApartmentScope joined;
        try {
            // Releases what the function holds while the thread is still joined, as it may belong to this thread.
            std::exchange(function, nullptr)();
        } catch (...) {
            LogCurrentException({}, SourceLocation(u"CThreadRunner::ThreadEntry"));
        }
    });
}

} // namespace Threading
