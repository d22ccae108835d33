#include "device_model/BinaryBuffer.h"

#include <array>
#include <gtest/gtest.h>
#include <stdexcept>

TEST(BinaryBufferTests, KeepsItsBytesWhenATextIsMalformed)
{
    CBinaryBuffer buffer;
    buffer.FromHexString(u"0aff00");
    EXPECT_ANY_THROW(buffer.FromHexString(u"ABC"));
    EXPECT_ANY_THROW(buffer.FromHexString(u"0x"));
    EXPECT_EQ(buffer.ToHexString(), u"0AFF00");
    buffer.FromHexString(u"");
    EXPECT_EQ(buffer.ToHexString(), u"");
}

TEST(BinaryBufferTests, NeverReachesBeyondItsEnd)
{
    CBinaryBuffer buffer(std::array<std::uint8_t, 3>{1, 2, 3});
    std::array<std::uint8_t, 2> bytes{};
    EXPECT_THROW(buffer.Read(2, bytes), std::runtime_error);
    EXPECT_THROW(buffer.WriteBytes(2, bytes), std::runtime_error);
    EXPECT_THROW(buffer.Read(SIZE_MAX, bytes), std::runtime_error);
    buffer.Read(1, bytes);
    EXPECT_EQ(ReadInteger(bytes), 0x0302u);
}
