#include "platform/com/Stream.h"
#include "tests/platform/TemporaryFolder.h"

#include <fstream>
#include <gtest/gtest.h>

namespace {

std::string ReadAll(IStream& stream)
{
    std::string bytes(100, '\0');
    std::uint32_t read = 0;
    EXPECT_EQ(S_OK, ReadAvailable(stream, bytes.data(), 100, read));
    return bytes.substr(0, read);
}

TEST(StreamTests, MemoryGrowsAndIsFilledUpWithZeros)
{
    const ComPtr<IStream> stream = CreateMemoryStream();
    std::uint64_t position = 0;
    EXPECT_EQ(S_OK, stream->Write("abc", 3, nullptr));
    EXPECT_EQ(S_OK, stream->Seek(2, IStream::Origin::End, &position));
    EXPECT_EQ(5u, position);
    EXPECT_EQ("", ReadAll(*stream.Get())) << "behind the end";
    EXPECT_EQ(S_OK, stream->Write("d", 1, nullptr));
    EXPECT_EQ(S_OK, stream->Seek(-5, IStream::Origin::Current, nullptr));
    EXPECT_EQ(std::string("bc\0\0d", 5), ReadAll(*stream.Get()));
}

TEST(StreamTests, RefusesImpossiblePositions)
{
    const ComPtr<IStream> stream = CreateMemoryStream();
    EXPECT_EQ(E_INVALIDARG, stream->Seek(-1, IStream::Origin::Start, nullptr));
    EXPECT_EQ(S_OK, stream->Seek(INT64_MAX, IStream::Origin::Start, nullptr));
    EXPECT_EQ(E_INVALIDARG, stream->Seek(1, IStream::Origin::Current, nullptr));
    EXPECT_EQ(E_OUTOFMEMORY, stream->Write("a", 1, nullptr));
}

TEST(StreamTests, ReadsFiles)
{
    const TemporaryFolder folder;
    const std::u16string name = folder / u"report.html";
    EXPECT_THROW(OpenFileStream(name), std::filesystem::filesystem_error);

    std::ofstream(folder.Path() / "report.html") << "text";
    const ComPtr<IStream> stream = OpenFileStream(name);
    EXPECT_EQ("text", ReadAll(*stream.Get()));
    EXPECT_EQ(E_FAIL, stream->Write("x", 1, nullptr));
    EXPECT_EQ(S_OK, stream->Seek(1, IStream::Origin::Start, nullptr));
    char bytes[4];
    EXPECT_EQ(E_FAIL, ReadExactly(*stream.Get(), bytes, 4)) << "only three are left";
}

} // namespace
