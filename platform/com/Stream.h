#pragma once

#include "platform/com/ComPtr.h"

#include <string>
#include <string_view>

/// Reads and writes the bytes that the frame stores for an instance.
class IStream : public IUnknown
{
public:
    static constexpr Guid Iid = u"0000000C-0000-0000-C000-000000000046"_guid;

    enum class Origin
    {
        Start,
        Current,
        End
    };

    /// Reading at the end returns S_OK with fewer bytes than requested, or none.
    virtual HRESULT Read(void* bytes, std::uint32_t size, std::uint32_t* read) = 0;
    virtual HRESULT Write(const void* bytes, std::uint32_t size, std::uint32_t* written) = 0;
    virtual HRESULT Seek(std::int64_t offset, Origin origin, std::uint64_t* position) = 0;
};

/// Creates an empty stream that grows in memory.
ComPtr<IStream> CreateMemoryStream();

/// Opens a file for reading. Throws a `std::filesystem::filesystem_error` when that fails.
ComPtr<IStream> OpenFileStream(std::u16string_view path);

/// Reads until all bytes have arrived or the stream ends, and sets `read` to their number.
HRESULT ReadAvailable(IStream& stream, void* bytes, std::uint32_t size, std::uint32_t& read);

// These return E_FAIL when the stream ends early or accepts only some of the bytes.
HRESULT ReadExactly(IStream& stream, void* bytes, std::uint32_t size);
HRESULT WriteExactly(IStream& stream, const void* bytes, std::uint32_t size);

/// Reads a text whose length in bytes was read from the stream. The length may be wrong, so memory is allocated only
/// for bytes that arrive.
HRESULT ReadCharacters(IStream& stream, std::uint32_t size, std::u16string& text);
