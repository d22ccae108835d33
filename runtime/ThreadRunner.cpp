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
            // What the function holds may belong to this thread, and is released while that is still joined.
            std::exchange(function, nullptr)();
        } catch (...) {
            LogCurrentException({}, SourceLocation(u"CThreadRunner::ThreadEntry"));
        }
    });
}

} // namespace Threading
