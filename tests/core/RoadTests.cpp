#include "tests/core/Positioner.h"

#include <gmock/gmock.h>

TEST(RoadTests, Road)
{
    PositionerInstance p;
    ASSERT_TRUE(p.Configure());
    ASSERT_TRUE(p.instance.Connect(p.channel.Get()));
    EXPECT_TRUE(p.instance.Upload());
    EXPECT_TRUE(p.instance.Download());
    EXPECT_TRUE(p.instance.Disconnect());
    EXPECT_TRUE(p.instance.Release());
}
