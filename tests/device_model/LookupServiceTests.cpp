#include "device_model/LookupService.h"
#include "runtime/BaseException.h"

#include <gtest/gtest.h>

TEST(LookupServiceTests, KeepsTheFirstNameAndTheFirstId)
{
    CLookupService names;
    EXPECT_EQ(names.GetNameForID(5), u"No name for 5");
    EXPECT_THROW(names.GetIDForName(u"A"), CBaseException);

    names.AddName(7, u"A");
    names.AddName(8, u"A");
    names.AddName(7, u"B");
    EXPECT_EQ(names.GetIDForName(u"A"), 7);
    EXPECT_EQ(names.GetIDForName(u"B"), 7);
    EXPECT_EQ(names.GetNameForID(7), u"A");
    EXPECT_EQ(names.GetNameForID(8), u"A");

    names.RemoveName(u"A");
    EXPECT_FALSE(names.HasName(u"A"));
    EXPECT_FALSE(names.HasID(7));
    EXPECT_TRUE(names.HasID(8));
}
