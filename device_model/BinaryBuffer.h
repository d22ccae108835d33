#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// A block of bytes that grows: the values of a data set, or the data of a request or a response.
class CBinaryBuffer
{
public:
    CBinaryBuffer() = default;
    explicit CBinaryBuffer(std::span<const std::uint8_t> bytes);

    std::size_t GetSize() const { return m_bytes.size(); }
    std::span<const std::uint8_t> GetBytes() const { return m_bytes; }

    /// Grows to at least this size; new bytes are 0.
    void EnsureSize(std::size_t size);

    /// Fills the target; throws `std::runtime_error` when the buffer ends before.
    void Read(std::size_t offset, std::span<std::uint8_t> target) const;
    /// Returns whether the bytes have changed. Throws as `Read` does.
    bool WriteBytes(std::size_t offset, std::span<const std::uint8_t> bytes);

    /// Two upper-case digits a byte.
    std::u16string ToHexString() const;
    /// Reads the bytes from hexadecimal text. Throws when it is malformed, and leaves the buffer as it was.
    void FromHexString(std::u16string_view text);

    friend bool operator==(const CBinaryBuffer&, const CBinaryBuffer&) = default;

private:
    void CheckRange(std::size_t offset, std::size_t size) const;

    std::vector<std::uint8_t> m_bytes;
};

/// An unsigned integer of up to eight bytes, the least significant first.
std::uint64_t ReadInteger(std::span<const std::uint8_t> bytes);
void WriteInteger(std::uint64_t value, std::span<std::uint8_t> bytes);
