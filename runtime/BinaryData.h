#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// Holds bytes that documents write as hexadecimal text.
class CBinaryData
{
public:
    void SetData(std::span<const std::uint8_t> bytes);
    void SetFromHexString(std::u16string_view text, bool removeBlanks = false);
    void Clear() { m_bytes.clear(); }

    std::size_t GetLength() const { return m_bytes.size(); }
    /// Throws a `std::invalid_argument` when there is no such byte.
    std::uint8_t& operator[](std::size_t index);

private:
    std::vector<std::uint8_t> m_bytes;
};
