#include "runtime/BinaryData.h"

#include <gtest/gtest.h>
#include <stdexcept>

TEST(BinaryDataTests, HoldsTheBytesOfATextAndNoMore)
{
    CBinaryData data;
    data.SetFromHexString(u"0A FF", true);
    EXPECT_EQ(2u, data.GetLength());
    EXPECT_EQ(0xFF, data[1]);
    EXPECT_THROW(data[2], std::invalid_argument);
    data.Clear();
    EXPECT_THROW(data[0], std::invalid_argument);
}
