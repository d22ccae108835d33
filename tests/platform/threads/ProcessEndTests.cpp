#include "platform/threads/Apartment.h"
#include "platform/threads/Wait.h"

#include <gtest/gtest.h>
#include <thread>

namespace {

/// Waits when it is destroyed, as an instance of the driver does.
struct GlobalObject
{
    ~GlobalObject()
    {
        // These take the place of whatever was freed too early.
        std::vector<std::string> others;
        for (std::size_t size = 16; size < 1024; size += 16)
            others.emplace_back(size, '\xA5');
        WaitWithMessagePump({}, std::chrono::milliseconds(1));
    }
};

TEST(ProcessEndDeathTests, GlobalObjectsMayWaitWhileTheProcessEnds)
{
    const auto end = [] {
        static const GlobalObject object;
        Threading::Apartment::Current();
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(std::thread(end).join(), testing::ExitedWithCode(0), "") << "ended by another thread";
}

} // namespace
