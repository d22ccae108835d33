#include "platform/threads/Apartment.h"
#include "platform/threads/Wait.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

using Threading::Apartment;

/// Waits when it is destroyed, as an instance of the driver does.
struct GlobalObject
{
    const std::shared_ptr<Apartment> apartment = Apartment::Current();
    ~GlobalObject()
    {
        WaitWithMessagePump({}, std::chrono::milliseconds(1));
        // Otherwise, other threads would take what this one has locked.
        if (Apartment::Current() != apartment || apartment->HasEnded())
            std::_Exit(1);
    }
};

TEST(ProcessEndDeathTests, GlobalObjectsMayWaitWhileTheProcessEnds)
{
    const auto end = [] {
        static const GlobalObject object;
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(std::thread(end).join(), testing::ExitedWithCode(0), "") << "ended by another thread";
}

} // namespace
