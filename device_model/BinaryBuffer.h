#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// Holds a block of bytes that can grow: the values of a data set, or the data of a request or a response.
class CBinaryBuffer
{
public:
    CBinaryBuffer() = default;
    explicit CBinaryBuffer(std::span<const std::uint8_t> bytes);

    std::size_t GetSize() const { return m_bytes.size(); }
    std::span<const std::uint8_t> GetBytes() const { return m_bytes; }

    /// Grows to at least this size. New bytes are 0.
    void EnsureSize(std::size_t size);

    /// Fills the target. Throws `std::runtime_error` when the buffer is too short.
    void Read(std::size_t offset, std::span<std::uint8_t> target) const;
    /// Returns whether the bytes have changed. Throws as `Read` does.
    bool WriteBytes(std::size_t offset, std::span<const std::uint8_t> bytes);

    /// Writes each byte as two digits, with letters in upper case.
    std::u16string ToHexString() const;
    /// Reads the bytes from hexadecimal text. Throws when it is malformed, and leaves the buffer as it was.
    void FromHexString(std::u16string_view text);

    friend bool operator==(const CBinaryBuffer&, const CBinaryBuffer&) = default;

private:
    void CheckRange(std::size_t offset, std::size_t size) const;

    std::vector<std::uint8_t> m_bytes;
};

/// Reads an unsigned integer of up to eight bytes. The least significant byte comes first.
std::uint64_t ReadInteger(std::span<const std::uint8_t> bytes);
void WriteInteger(std::uint64_t value, std::span<std::uint8_t> bytes);
