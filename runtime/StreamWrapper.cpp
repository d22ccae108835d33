/*
 * Reads and writes numbers, texts and typed values in a COM stream, and manages the stream's
 * position. The helpers at the top signal failure with ComError, which Report turns into a
 * CBaseException that carries the caller's location. A typed value is a 16-bit type number
 * followed by its data; one table of types serves both directions, so that what SerializeValue
 * writes, ReadValue can read. ReadString and WriteString use the different text layout of
 * CStringUtilities and bypass Report.
 */
#include "runtime/StreamWrapper.h"

#include "platform/text/Numbers.h"
#include "runtime/BaseException.h"
#include "runtime/Logger.h"
#include "runtime/StringUtilities.h"

#include <algorithm>
#include <concepts>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace {

using Origin = IStream::Origin;

/// Pairs a type number in streams with a value of that type.
struct StreamType
{
    // ReadValue searches by this number, SerializeValue by the alternative that kind holds. The
    // value inside kind is never used, just its type.
    std::uint16_t number;
    Variant kind;
};

/// When a type occurs twice, its first number is written.
const std::vector<StreamType>& StreamTypes()
{
    // The order matters for types that occur twice: std::int32_t is written as 3 and std::uint32_t
    // as 19, while 22 and 23 are only read. The vector is never destroyed, so it can still be used
    // while the process ends.
    static const auto& types = *new std::vector<StreamType>{
        {0, std::monostate()},
        {2, std::int16_t()},
        {3, std::int32_t()},
        {4, float()},
        {5, double()},
        {6, VariantValue::Currency()},
        {7, VariantValue::Date()},
        {8, Text()},
        {10, VariantValue::Error()},
        {11, bool()},
        {16, std::int8_t()},
        {17, std::uint8_t()},
        {18, std::uint16_t()},
        {19, std::uint32_t()},
        {20, std::int64_t()},
        {21, std::uint64_t()},
        {22, std::int32_t()},
        {23, std::uint32_t()},
    };
    return types;
}

bool IsObject(std::uint16_t typeNumber)
{
    // These numbers are not in the table either. The separate test gives them E_ACCESSDENIED
    // instead of the DISP_E_TYPEMISMATCH of an unknown type.
    return typeNumber == 9 || typeNumber == 13;
}

/// This is the size in bytes, with the terminator. A stream with a longer text counts as damaged.
constexpr std::uint32_t largestText = 0x100000;

void RequireOk(HRESULT result)
{
    // Success codes other than S_OK count as failures too. They are replaced by E_FAIL, so that a
    // ComError from here always holds a failure code.
    if (result != S_OK)
        throw ComError(Failed(result) ? result : E_FAIL);
}

template <typename Value>
Value Read(IStream& stream)
{
    // The bytes are copied straight into the value, in the byte order of the machine. Value must
    // therefore be a plain type without pointers.
    Value value{};
    RequireOk(ReadExactly(stream, &value, sizeof value));
    return value;
}

template <typename Value>
void Append(std::string& bytes, const Value& value)
{
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

/// The length includes the terminator. It is 0 for an absent text.
Text ReadTerminatedText(IStream& stream)
{
    const auto size = Read<std::uint32_t>(stream);
    if (size == 0)
        return {};
    // The limit is tested before the characters are read, so a damaged length can't cause a huge
    // read.
    if (size > largestText)
        throw ComError(E_ACCESSDENIED);
    if (size < sizeof(char16_t))
        throw ComError(E_FAIL);

    std::u16string text;
    // For "ab" the size is 6: four bytes of characters here, then two for the terminator, which
    // must be zero.
    RequireOk(ReadCharacters(stream, size - sizeof(char16_t), text));
    if (Read<char16_t>(stream) != u'\0')
        throw ComError(E_FAIL);
    return text;
}

void AppendTerminatedText(std::string& bytes, const Text& text)
{
    // An absent text has size 0 and an empty one size 2, which keeps them apart when they are
    // read. The longest text that passes has 524287 characters, as 524288 * 2 is exactly the
    // limit.
    const std::size_t size = text.IsNull() ? 0 : (text.Length() + 1) * sizeof(char16_t);
    if (size > largestText)
        throw ComError(E_ACCESSDENIED);
    Append(bytes, static_cast<std::uint32_t>(size));
    if (size == 0)
        return;
    bytes.append(reinterpret_cast<const char*>(text.View().data()), size - sizeof(char16_t));
    Append(bytes, u'\0');
}

Variant ReadValue(IStream& stream)
{
    const auto number = Read<std::uint16_t>(stream);
    if (IsObject(number))
        throw ComError(E_ACCESSDENIED);
    const auto type = std::ranges::find(StreamTypes(), number, &StreamType::number);
    if (type == StreamTypes().end())
        throw ComError(DISP_E_TYPEMISMATCH);

    const auto read = [&stream](const auto& kind) -> Variant {
        using Value = std::remove_cvref_t<decltype(kind)>;
        if constexpr (std::same_as<Value, Text>) {
            return ReadTerminatedText(stream);
        } else if constexpr (std::same_as<Value, std::monostate>) {
            // A text follows an empty value as well. It is discarded, but must be read so that the
            // stream stands at the next value.
            ReadTerminatedText(stream);
            return {};
        } else if constexpr (std::same_as<Value, bool>) {
            // Values other than VARIANT_TRUE are read as false.
            return Read<VariantBool>(stream) == VARIANT_TRUE;
        } else {
            return Read<Value>(stream);
        }
    };
    // The visit serves only to select the type to read, by way of the table's sample value.
    return std::visit(read, type->kind);
}

std::string SerializeValue(const Variant& value)
{
    // This finds the first entry with the same alternative. An alternative that is not in the
    // table is refused.
    const auto type = std::ranges::find(StreamTypes(), value.index(), [](const auto& t) { return t.kind.index(); });
    if (type == StreamTypes().end())
        throw ComError(DISP_E_TYPEMISMATCH);

    std::string bytes;
    Append(bytes, type->number);
    const auto append = [&bytes](const auto& held) {
        using Value = std::remove_cvref_t<decltype(held)>;
        if constexpr (std::same_as<Value, Text>)
            AppendTerminatedText(bytes, held);
        else if constexpr (std::same_as<Value, bool>)
            Append(bytes, held ? VARIANT_TRUE : VARIANT_FALSE);
        else if constexpr (std::same_as<Value, std::monostate>)
            AppendTerminatedText(bytes, u"");
        else
            Append(bytes, held);
    };
    std::visit(append, value);
    return bytes;
}

std::uint64_t Seek(IStream& stream, std::int64_t offset, Origin origin)
{
    std::uint64_t position = 0;
    RequireOk(stream.Seek(offset, origin, &position));
    return position;
}

/// Runs an operation on a stream, and reports its failure as the system's own error.
template <typename Operation>
auto Report(const SourceLocation& location, const Operation& operation)
{
    // Only ComError is translated. Other exceptions, such as a failed allocation, pass through
    // unchanged.
    try {
        return operation();
    } catch (const ComError& error) {
        throw CBaseException(location, ErrorCode::StreamError, PrintNumber(error.Result()));
    }
}

} // namespace

CStreamWrapper::CStreamWrapper(ComPtr<IStream> stream) : m_stream(std::move(stream)) {}

IStream& CStreamWrapper::GetStream(const SourceLocation& location) const
{
    // This runs outside Report in the callers, so a missing stream is reported as NotInitialized
    // and not as StreamError.
    if (!m_stream)
        throw CBaseException(location, ErrorCode::NotInitialized);
    return *m_stream.Get();
}

std::uint32_t CStreamWrapper::ReadDWORD()
{
    const SourceLocation location(u"CStreamWrapper::ReadDWORD");
    IStream& stream = GetStream(location);
    return Report(location, [&] { return Read<std::uint32_t>(stream); });
}

void CStreamWrapper::WriteDWORD(std::uint32_t value)
{
    const SourceLocation location(u"CStreamWrapper::WriteDWORD");
    IStream& stream = GetStream(location);
    Report(location, [&] { RequireOk(WriteExactly(stream, &value, sizeof value)); });
}

std::u16string CStreamWrapper::ReadString()
{
    // This text has no type number and no terminator, so ReadVariant can't read what WriteString
    // has written, nor the other way round.
    return CStringUtilities::ReadFromStream(&GetStream());
}

void CStreamWrapper::WriteString(std::u16string_view text)
{
    CStringUtilities::WriteToStream(text, &GetStream());
}

Variant CStreamWrapper::ReadVariant()
{
    return Report(SourceLocation(), [this] {
        // Thrown inside Report, this reaches the caller as a CBaseException with StreamError.
        if (!m_stream)
            throw ComError(E_INVALIDARG);
        const std::uint64_t start = Seek(*m_stream.Get(), 0, Origin::Current);
        try {
            return ReadValue(*m_stream.Get());
        } catch (const ComError&) {
            // The stream returns to where this value began, not to position 0. If an unknown type
            // number stands at 40, reading it moves the stream to 42 and this sets it back to 40.
            // If the seek fails as well, its error replaces the first one.
            Seek(*m_stream.Get(), static_cast<std::int64_t>(start), Origin::Start);
            throw;
        }
    });
}

void CStreamWrapper::WriteVariant(const Variant& value)
{
    Report(SourceLocation(), [&] {
        if (!m_stream)
            throw ComError(E_INVALIDARG);
        // The value is serialized completely before the first write, so a refused value leaves the
        // stream untouched.
        const std::string bytes = SerializeValue(value);
        RequireOk(WriteExactly(*m_stream.Get(), bytes.data(), static_cast<std::uint32_t>(bytes.size())));
    });
}

std::uint32_t CStreamWrapper::StoreSeekPointer()
{
    const SourceLocation location(u"CStreamWrapper::StoreSeekPointer");
    IStream& stream = GetStream(location);
    // The member changes only when the seek succeeds. It keeps all 64 bits for RestoreSeekPointer,
    // whereas the returned number has just the lower 32.
    m_storedPosition = Report(location, [&] { return Seek(stream, 0, Origin::Current); });
    return static_cast<std::uint32_t>(m_storedPosition);
}

void CStreamWrapper::RestoreSeekPointer()
{
    const SourceLocation location(u"CStreamWrapper::RestoreSeekPointer");
    IStream& stream = GetStream(location);
    // Without an earlier stored position this goes to the start, as the member begins at 0.
    Report(location, [&] { Seek(stream, static_cast<std::int64_t>(m_storedPosition), Origin::Start); });
}

void CStreamWrapper::ResetSeekPointer()
{
    // This ComError is thrown outside Report and reaches the caller as it is. GetDataSizeInBytes
    // and CopyStreamBytes do the same.
    if (!m_stream)
        throw ComError(E_POINTER);
    Report(SourceLocation(), [this] { Seek(*m_stream.Get(), 0, Origin::Start); });
}

void CStreamWrapper::FindInitialReadPosition()
{
    const SourceLocation location(u"CStreamWrapper::FindInitialReadPosition");
    IStream& stream = GetStream(location);
    const auto warn = [&](std::u16string_view message) { GetLogger().Log(LogLevel::Warning, u"", location, message); };

    Report(location, [&] {
        const std::uint64_t position = Seek(stream, 0, Origin::Current);
        if (position == 0)
            return;
        warn(u"Stream pointer is not 0!");
        // Finding the end moves the stream, so both outcomes need another seek. With 100 bytes, a
        // stream at 100 is set to 0, while one at 40 goes to 100 and back to 40, which also
        // becomes the stored position.
        if (position == Seek(stream, 0, Origin::End)) {
            warn(u"Stream pointer was at the end of the stream. Set pointer to 0!");
            Seek(stream, 0, Origin::Start);
            return;
        }
        m_storedPosition = Seek(stream, static_cast<std::int64_t>(position), Origin::Start);
    });
}

std::uint32_t CStreamWrapper::GetDataSize() const
{
    return GetDataSizeInBytes(m_stream);
}

std::uint32_t CStreamWrapper::GetDataSizeInBytes(const ComPtr<IStream>& stream)
{
    if (!stream)
        throw ComError(E_POINTER);
    // The result is the current position, not the stream's length: after a seek back to 12 it is
    // 12, however much was written.
    return Report(SourceLocation(),
                  [&] { return static_cast<std::uint32_t>(Seek(*stream.Get(), 0, Origin::Current)); });
}

std::uint32_t CopyStreamBytes(const ComPtr<IStream>& source, const ComPtr<IStream>& target, std::uint32_t count)
{
    if (!source || !target)
        throw ComError(E_POINTER);
    return Report(SourceLocation(), [&] {
        // The block holds at most 64 KiB. A count of 100000 is copied as 65536 and then 34464
        // bytes; a count of 0 skips the loop.
        std::vector<char> block(std::min(count, 65536u));
        std::uint32_t copied = 0;
        while (copied < count) {
            const auto size = std::min(count - copied, static_cast<std::uint32_t>(block.size()));
            std::uint32_t read = 0;
            RequireOk(ReadAvailable(*source.Get(), block.data(), size, read));
            // The bytes are written before the test for a short read, so the last partial block is
            // copied too.
            RequireOk(WriteExactly(*target.Get(), block.data(), read));
            copied += read;
            if (read < size)
                break;
        }
        return copied;
    });
}
