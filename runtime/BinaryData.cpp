/*
 * Stores bytes given directly or as hexadecimal text, and checks the index on each access.
 */
#include "runtime/BinaryData.h"

#include "runtime/Conversions.h"

#include <stdexcept>

void CBinaryData::SetData(std::span<const std::uint8_t> bytes)
{
    m_bytes.assign(bytes.begin(), bytes.end());
}

void CBinaryData::SetFromHexString(std::u16string_view text, bool removeBlanks)
{
    // The conversion throws before anything is assigned, so the old bytes survive a malformed
    // text.
    m_bytes = CConversions::to_byte_array(text, removeBlanks);
}

std::uint8_t& CBinaryData::operator[](std::size_t index)
{
    if (index >= m_bytes.size())
        throw std::invalid_argument("Invalid index at CBinaryData::operator[]");
    return m_bytes[index];
}
