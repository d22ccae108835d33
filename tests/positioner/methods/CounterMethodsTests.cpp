#include "tests/support/MethodFixture.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class CounterMethodsTests : public MethodFixture
{
};

TEST_F(CounterMethodsTests, ReadAllCounters)
{
    Run(u"fReadDiagVariables");
    EXPECT_THAT(line.TakeCommands(), ElementsAre(159, 159, 159, 159, 159, 159, 95));
    EXPECT_TRUE(positioner.IsInService());
    EXPECT_EQ(user.endedRuns, 1);
}

} // namespace
