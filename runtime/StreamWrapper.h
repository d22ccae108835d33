#pragma once

#include "platform/com/Stream.h"
#include "platform/com/Variant.h"
#include "runtime/SourceLocation.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Reads and writes the values of a stored instance.
///
/// A failure of the stream is a `CBaseException` with `StreamError`; texts alone keep the standard exceptions of
/// `CStringUtilities`. Without a stream the operations throw `NotInitialized`.
class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream);

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);
    std::u16string ReadString();
    void WriteString(std::u16string_view text);

    /// Leaves the stream in front of a value that it refuses.
    Variant ReadVariant();
    /// Refuses what could not be read again: a null value, and a text of more than a megabyte.
    void WriteVariant(const Variant& value);

    /// Remembers the position and returns it.
    std::uint32_t StoreSeekPointer();
    void RestoreSeekPointer();
    void ResetSeekPointer();

    /// Some frames hand over a stream that still stands at the end of what they wrote: it is set to the start.
    void FindInitialReadPosition();

    std::uint32_t GetDataSize() const;
    /// How much has been written to a stream that was written from its start.
    static std::uint32_t GetDataSizeInBytes(const ComPtr<IStream>& stream);

private:
    IStream& GetStream(const SourceLocation& location = SourceLocation()) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0;
};

/// Copies this many bytes, or all that are left in the source. Returns how many were written.
std::uint32_t CopyStreamBytes(const ComPtr<IStream>& source, const ComPtr<IStream>& target, std::uint32_t count);
