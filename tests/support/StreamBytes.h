/*
 * Turns streams into strings and back, so that tests can compare and supply stream contents as
 * plain text.
 */
#pragma once

#include "platform/com/Stream.h"

#include <gtest/gtest.h>
#include <string>
#include <string_view>

/// The whole stream; it stands at its end then.
inline std::string Bytes(const ComPtr<IStream>& stream)
{
    std::uint64_t size = 0;
    // Seeking to the end yields the size, but the reading must begin at the start again.
    stream->Seek(0, IStream::Origin::End, &size);
    stream->Seek(0, IStream::Origin::Start, nullptr);
    std::string bytes(size, '\0');
    EXPECT_EQ(S_OK, ReadExactly(*stream.Get(), bytes.data(), static_cast<std::uint32_t>(size)));
    return bytes;
}

inline ComPtr<IStream> StreamOf(std::string_view bytes)
{
    const auto stream = CreateMemoryStream();
    EXPECT_EQ(S_OK, WriteExactly(*stream.Get(), bytes.data(), static_cast<std::uint32_t>(bytes.size())));
    // Writing has moved the position to the end.
    stream->Seek(0, IStream::Origin::Start, nullptr);
    return stream;
}
