/*
 * Keeps bytes in a vector and converts integers to and from bytes. Read and WriteBytes never grow
 * the buffer, so EnsureSize must make room first.
 */
#include "device_model/BinaryBuffer.h"

#include "runtime/Conversions.h"

#include <algorithm>
#include <stdexcept>

CBinaryBuffer::CBinaryBuffer(std::span<const std::uint8_t> bytes) : m_bytes(bytes.begin(), bytes.end()) {}

void CBinaryBuffer::EnsureSize(std::size_t size)
{
    if (m_bytes.size() < size)
        m_bytes.resize(size);
}

void CBinaryBuffer::Read(std::size_t offset, std::span<std::uint8_t> target) const
{
    CheckRange(offset, target.size());
    std::copy_n(m_bytes.begin() + offset, target.size(), target.begin());
}

bool CBinaryBuffer::WriteBytes(std::size_t offset, std::span<const std::uint8_t> bytes)
{
    CheckRange(offset, bytes.size());
    const auto place = m_bytes.begin() + offset;
    // Equal bytes are left alone, which lets the caller tell a real change from a repeated write.
    if (std::equal(bytes.begin(), bytes.end(), place))
        return false;
    std::copy(bytes.begin(), bytes.end(), place);
    return true;
}

std::u16string CBinaryBuffer::ToHexString() const
{
    return CConversions::bytes_to_hex_string(m_bytes);
}

void CBinaryBuffer::FromHexString(std::u16string_view text)
{
    m_bytes = CConversions::to_byte_array(text);
}

void CBinaryBuffer::CheckRange(std::size_t offset, std::size_t size) const
{
    // Subtracting avoids the overflow that offset + size could cause. In a buffer of 4 bytes,
    // offset 3 with size 2 throws, but offset 4 with size 0 passes.
    if (offset > m_bytes.size() || size > m_bytes.size() - offset)
        throw std::runtime_error("Invalid index at CBinaryBuffer::Read");
}

std::uint64_t ReadInteger(std::span<const std::uint8_t> bytes)
{
    std::uint64_t value = 0;
    // Starts at the last byte: 34 12 (hexadecimal) gives 0x12, then 0x1234.
    for (std::size_t i = bytes.size(); i-- > 0;)
        value = value << 8 | bytes[i];
    return value;
}

// Higher bits that don't fit are dropped.
void WriteInteger(std::uint64_t value, std::span<std::uint8_t> bytes)
{
    for (std::uint8_t& byte : bytes) {
        byte = static_cast<std::uint8_t>(value);
        value >>= 8;
    }
}
