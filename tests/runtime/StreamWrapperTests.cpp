/*
 * Checks the byte layout and the error handling of CStreamWrapper on a memory stream. Values are
 * written, compared with literal bytes and read back from the same stream, so the position matters
 * throughout and the helpers rewind it. Errors are compared as one line that joins the code and
 * the details. Where a value is refused, the position has to be the same as before.
 */
#include "runtime/BaseException.h"
#include "runtime/StreamWrapper.h"

#include <functional>
#include <gtest/gtest.h>
#include <limits>

namespace {

class StreamWrapperTests : public testing::Test
{
protected:
    void Fill(std::string_view bytes)
    {
        // Overwrites from the start and rewinds; longer content from before would stay behind the
        // new bytes.
        m_wrapper.ResetSeekPointer();
        WriteExactly(*m_stream.Get(), bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        m_wrapper.ResetSeekPointer();
    }

    std::string Written()
    {
        // GetDataSize tells how far the position is from the start, not how long the stream is.
        // Called right after writing, it gives the size of the last value even if an earlier,
        // longer one lies beneath.
        std::string bytes(m_wrapper.GetDataSize(), '\0');
        m_wrapper.ResetSeekPointer();
        ReadExactly(*m_stream.Get(), bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        m_wrapper.ResetSeekPointer();
        return bytes;
    }

    /// The code and the details of the error, a line.
    static std::u16string ErrorOf(const std::function<void()>& operation)
    {
        try {
            operation();
            return u"none";
        } catch (const CBaseException& error) {
            // An error without details leaves the blank at the end, as in "528 ".
            return PrintNumber(static_cast<int>(error.GetCode())).append(u" ").append(error.GetDetails());
        }
    }

    const ComPtr<IStream> m_stream = CreateMemoryStream();
    CStreamWrapper m_wrapper{m_stream};
};

TEST_F(StreamWrapperTests, WritesVariantsInTheirLayout)
{
    // Two bytes for the type come first, then the value, lowest byte first: 10000 is 0x2710 and
    // gives 10 27. True is FF FF. A string states its bytes with the terminator, so "x" has 4, but
    // an empty text states 0 and has none. The empty variant carries a count of 2 and one zero
    // character.
    const struct
    {
        Variant value;
        std::string_view bytes;
    } cases[] = {
        {{}, {"\0\0\2\0\0\0\0\0", 8}},
        {true, {"\x0B\0\xFF\xFF", 4}},
        {std::int8_t(-2), {"\x10\0\xFE", 3}},
        {std::int32_t(5), {"\3\0\5\0\0\0", 6}},
        {std::uint64_t(1), {"\x15\0\1\0\0\0\0\0\0\0", 10}},
        {1.0, {"\5\0\0\0\0\0\0\0\xF0\x3F", 10}},
        {VariantValue::Currency{10000}, {"\6\0\x10\x27\0\0\0\0\0\0", 10}},
        {VariantValue::Error{E_FAIL}, {"\x0A\0\5\x40\0\x80", 6}},
        {u"x", {"\x08\0\4\0\0\0x\0\0\0", 10}},
        {Text(), {"\x08\0\0\0\0\0", 6}},
    };
    for (const auto& [value, bytes] : cases) {
        m_wrapper.ResetSeekPointer();
        m_wrapper.WriteVariant(value);
        EXPECT_EQ(bytes, Written());
        EXPECT_EQ(value, m_wrapper.ReadVariant());
    }

    Fill({"\x17\0\1\0\0\0", 6});
    EXPECT_EQ(Variant(1u), m_wrapper.ReadVariant()) << "the other number for the same kind";
}

TEST_F(StreamWrapperTests, RefusesDamagedVariants)
{
    // The string counts 1 and 5 are odd and can't be UTF-16; in the next case "y" stands where the
    // terminator belongs. A count of 0x100001 is over the limit and is refused as such, while
    // 0x100000 is allowed and fails only because the stream ends.
    const struct
    {
        std::string_view bytes;
        HRESULT result;
    } cases[] = {
        {{"", 0}, E_FAIL},
        {{"\3\0\5\0", 4}, E_FAIL},
        {{"\x08\0\1\0\0\0x\0\0\0", 10}, E_FAIL},
        {{"\x08\0\5\0\0\0x\0\0\0\0", 11}, E_FAIL},
        {{"\x08\0\4\0\0\0x\0y\0", 10}, E_FAIL},
        {{"\x08\0\1\0\x10\0", 6}, E_ACCESSDENIED},
        {{"\x08\0\0\0\x10\0x\0\0\0", 10}, E_FAIL},
        {{"\x0D\0\0\0\0\0", 6}, E_ACCESSDENIED},
        {{"\x0E\0\2\0\0\0\0\0", 8}, DISP_E_TYPEMISMATCH},
    };
    for (const auto& [bytes, result] : cases) {
        const ComPtr<IStream> stream = CreateMemoryStream();
        // With two bytes in front, going back to the value can be told from going back to the
        // start.
        WriteExactly(*stream.Get(), "xx", 2);
        WriteExactly(*stream.Get(), bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        stream->Seek(2, IStream::Origin::Start, nullptr);

        CStreamWrapper wrapper(stream);
        EXPECT_EQ(u"522 " + PrintNumber(result), ErrorOf([&] { wrapper.ReadVariant(); }));
        EXPECT_EQ(2u, wrapper.GetDataSize()) << "stands in front of the value again";
    }
}

TEST_F(StreamWrapperTests, WritesNothingThatItCouldNotRead)
{
    // 0x7FFFF characters and the terminator make 0x80000 * 2 = 0x100000 bytes, exactly the largest
    // count that reading accepts.
    const std::u16string largest(0x80000 - 1, u'x');
    m_wrapper.WriteVariant(largest);
    m_wrapper.ResetSeekPointer();
    EXPECT_EQ(Variant(largest), m_wrapper.ReadVariant());

    m_wrapper.ResetSeekPointer();
    EXPECT_EQ(u"522 -2147024891", ErrorOf([&] { m_wrapper.WriteVariant(largest + u"x"); }));
    EXPECT_EQ(u"522 -2147352571", ErrorOf([&] { m_wrapper.WriteVariant(VariantValue::Null()); }));
    // Both values are refused before their first byte, type included, is written.
    EXPECT_EQ(0u, m_wrapper.GetDataSize());
}

TEST_F(StreamWrapperTests, ReadsNumbersWholeOrNotAtAll)
{
    m_wrapper.WriteDWORD(0x12345678);
    EXPECT_EQ("\x78\x56\x34\x12", Written());
    EXPECT_EQ(0x12345678u, m_wrapper.ReadDWORD());
    EXPECT_EQ(u"522 -2147467259", ErrorOf([&] { m_wrapper.ReadDWORD(); }));
    // Two of the four bytes are left, which is as much an error as none.
    m_stream->Seek(2, IStream::Origin::Start, nullptr);
    EXPECT_EQ(u"522 -2147467259", ErrorOf([&] { m_wrapper.ReadDWORD(); }));
}

TEST_F(StreamWrapperTests, FindsWhereReadingStarts)
{
    Fill("12345678");
    m_stream->Seek(3, IStream::Origin::Start, nullptr);
    m_wrapper.FindInitialReadPosition();
    // With bytes still ahead, the position stays and is remembered, so that RestoreSeekPointer
    // comes back to 3 after reading moved it to 7.
    EXPECT_EQ(3u, m_wrapper.GetDataSize());

    m_wrapper.ReadDWORD();
    m_wrapper.RestoreSeekPointer();
    EXPECT_EQ(3u, m_wrapper.StoreSeekPointer());

    // At the end there is nothing left to read, so reading starts from the front.
    m_stream->Seek(0, IStream::Origin::End, nullptr);
    m_wrapper.FindInitialReadPosition();
    EXPECT_EQ(0u, m_wrapper.GetDataSize());
}

TEST_F(StreamWrapperTests, CopiesWhatThereIs)
{
    const std::string bytes(100'000, 'x');
    Fill(bytes);
    const ComPtr<IStream> target = CreateMemoryStream();
    EXPECT_EQ(70'000u, CopyStreamBytes(m_stream, target, 70'000));
    // Asking for more than is left is no error; the result tells how much was copied.
    EXPECT_EQ(30'000u, CopyStreamBytes(m_stream, target, std::numeric_limits<std::uint32_t>::max()));
    EXPECT_EQ(100'000u, CStreamWrapper::GetDataSizeInBytes(target));
}

TEST_F(StreamWrapperTests, NeedsAStream)
{
    // A wrapper may be built without a stream; its use fails. Numbers and strings report 528
    // without details, a variant reports 522 with E_INVALIDARG, and moving the position throws
    // ComError instead.
    CStreamWrapper wrapper(nullptr);
    EXPECT_EQ(u"528 ", ErrorOf([&] { wrapper.ReadDWORD(); }));
    EXPECT_EQ(u"528 ", ErrorOf([&] { wrapper.WriteString(u"x"); }));
    EXPECT_EQ(u"522 -2147024809", ErrorOf([&] { wrapper.ReadVariant(); }));
    EXPECT_THROW(wrapper.ResetSeekPointer(), ComError);
}

} // namespace
