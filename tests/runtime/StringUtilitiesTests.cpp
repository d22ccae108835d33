/*
 * Checks the string helpers on literals and then the stream format, in which a text is a four-byte
 * length followed by its UTF-16 characters. The stream tests write to a memory stream, compare the
 * raw bytes, rewind and read the same texts back, so writer and reader are held to one layout.
 */
#include "runtime/StringUtilities.h"
#include "tests/support/StreamBytes.h"

#include <gmock/gmock.h>

namespace {

using Strings = CStringUtilities;

TEST(StringUtilitiesTests, ComparesAndTrims)
{
    EXPECT_TRUE(Strings::AreEqual(u"Öl HART", u"öL hart", true));
    EXPECT_FALSE(Strings::AreEqual(u"HART", u"hart"));
    EXPECT_FALSE(Strings::AreEqual(u"HART", u"HARTX", true));
    EXPECT_EQ(u"äπж a1", Strings::ToLower(u"ÄΠЖ A1"));

    EXPECT_EQ(u"a b", Strings::Trim(u"\r\n a b\t "));
    EXPECT_EQ(u"", Strings::TrimRight(u"   "));
    EXPECT_EQ(u"", Strings::TrimLeft(u"   "));
}

TEST(StringUtilitiesTests, SearchesAndCuts)
{
    EXPECT_EQ(u"a-b%d", Strings::ReplaceFirst(u"a%db%d", u"%d", u"-"));
    // An empty search text matches at position 0, so the replacement lands in front.
    EXPECT_EQ(u"xab", Strings::ReplaceFirst(u"ab", u"", u"x"));
    EXPECT_EQ(u"ab", Strings::ReplaceFirst(u"ab", u"c", u"x"));
    EXPECT_FALSE(Strings::EndsWith(u"a", u"aa"));
    EXPECT_TRUE(Strings::EndsWith(u"aaa", u"aa"));
    EXPECT_EQ(u"c", Strings::GetAfterLast(u"a/b\\c", u"/\\"));
    EXPECT_EQ(u"abc", Strings::GetAfterLast(u"abc", u"/"));
    EXPECT_EQ(u"name", Strings::GetBeforeFirst(u"name.ext.bak", u"."));
    EXPECT_EQ(u"name", Strings::GetBeforeFirst(u"name", u"."));
    EXPECT_EQ(u"cde", Strings::Mid(u"abcdef", 2, 3));
    // A range past the end gives nothing, not a shortened piece: 4 + 3 is 7, but there are 6
    // characters. With npos the sum would wrap round to 3 and seem to fit.
    EXPECT_EQ(u"", Strings::Mid(u"abcdef", 4, 3));
    EXPECT_EQ(u"", Strings::Mid(u"abcdef", 4, std::u16string_view::npos));
}

TEST(StringStreamTests, WritesTheLengthInBytesAndTheCharacters)
{
    const ComPtr<IStream> stream = CreateMemoryStream();
    Strings::WriteToStream(u"", stream.Get());
    Strings::WriteToStream(u"xµ", stream.Get());

    // The second length is 4 because two characters take two bytes each. The explicit 12 keeps the
    // zero bytes in the expected string.
    EXPECT_EQ(std::string("\0\0\0\0\4\0\0\0x\0\xB5\0", 12), Bytes(stream));
    stream->Seek(0, IStream::Origin::Start, nullptr);
    EXPECT_EQ(u"", Strings::ReadFromStream(stream.Get()));
    EXPECT_EQ(u"xµ", Strings::ReadFromStream(stream.Get()));
    EXPECT_EQ(u"", Strings::ReadFromStream(stream.Get())) << "at the end";
}

TEST(StringStreamTests, RefusesLengthsThatLie)
{
    // In turn: 6 bytes announced but 2 present, an odd length that would split a character, a
    // length of 0xFFFFFFFE, and a length field cut off after 2 bytes.
    for (const std::string_view bytes : {std::string_view("\6\0\0\0x\0", 6), std::string_view("\3\0\0\0x\0y\0", 8),
                                         std::string_view("\xFE\xFF\xFF\xFFx\0", 6), std::string_view("\2\0", 2)}) {
        EXPECT_THAT([&] { Strings::ReadFromStream(StreamOf(bytes).Get()); },
                    testing::ThrowsMessage<std::runtime_error>(testing::EndsWith("HRESULT=-2147467259")));
    }
    EXPECT_THROW(Strings::ReadFromStream(nullptr), std::invalid_argument);
    EXPECT_THROW(Strings::WriteToStream(u"x", nullptr), std::invalid_argument);
}

} // namespace
