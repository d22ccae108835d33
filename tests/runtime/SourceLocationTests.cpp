/*
 * Checks that SourceLocation names the calling function, without return type, template arguments
 * or lambda, together with file and position. The functions below are chosen to make that name
 * hard to extract.
 */
#include "platform/text/Utf8.h"
#include "runtime/SourceLocation.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>

namespace {

// A default argument is evaluated where the function is called, so the location is that of the
// caller.
std::string Here(const SourceLocation& location = SourceLocation())
{
    return ToUtf8(location.ToString());
}

template <typename Value>
struct CThing
{
    CThing() : created(Here()) {}
    std::function<void(int)> Run(std::string& place) const
    {
        place = Here();
        return {};
    }
    std::string RunInLambda() const
    {
        return [] { return Here(); }();
    }

    std::string created;
};

std::string Visit()
{
    return Here();
}

} // namespace

TEST(SourceLocationTests, NamesTheFunctionOfTheCaller)
{
    const CThing<std::string> thing;
    std::string run;
    thing.Run(run);

    // The number is where the call to Here stands in this file, so it changes with any line added
    // above.
    EXPECT_EQ("CThing::CThing (SourceLocationTests:18)", thing.created);
    EXPECT_EQ("CThing::Run (SourceLocationTests:21)", run);
    EXPECT_EQ("CThing::RunInLambda (SourceLocationTests:26)", thing.RunInLambda());
    EXPECT_EQ("Visit (SourceLocationTests:34)", Visit());
    EXPECT_TRUE(Here(SourceLocation(u"CThing::_Run")).starts_with("CThing::_Run (SourceLocationTests:"));
}
