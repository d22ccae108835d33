#pragma once

#include "platform/com/Stream.h"
#include "platform/com/Variant.h"
#include "runtime/SourceLocation.h"

#include <cstdint>
#include <string>
#include <string_view>

/// Reads and writes the values of a stored instance.
///
/// Operations throw a `CBaseException` with `StreamError` when the stream fails, and with `NotInitialized` when there
/// is no stream. Only `ReadString` and `WriteString` throw standard exceptions when the stream fails.
class CStreamWrapper
{
public:
    explicit CStreamWrapper(ComPtr<IStream> stream);

    std::uint32_t ReadDWORD();
    void WriteDWORD(std::uint32_t value);
    std::u16string ReadString();
    void WriteString(std::u16string_view text);

    /// When a value can't be read, the stream is set back to its beginning.
    Variant ReadVariant();
    /// Throws for values that could not be read again: a null value, and a text of more than a megabyte.
    void WriteVariant(const Variant& value);

    /// Remembers the position and returns it.
    std::uint32_t StoreSeekPointer();
    void RestoreSeekPointer();
    void ResetSeekPointer();

    /// Some frames pass a stream that is still positioned at its end. This sets it to the start.
    void FindInitialReadPosition();

    std::uint32_t GetDataSize() const;
    /// Returns how many bytes were written to a stream, if it was written from its start.
    static std::uint32_t GetDataSizeInBytes(const ComPtr<IStream>& stream);

private:
    IStream& GetStream(const SourceLocation& location = SourceLocation()) const;

    ComPtr<IStream> m_stream;
    std::uint64_t m_storedPosition = 0;
};

/// Copies this many bytes, or all that are left in the source. Returns how many were written.
std::uint32_t CopyStreamBytes(const ComPtr<IStream>& source, const ComPtr<IStream>& target, std::uint32_t count);
