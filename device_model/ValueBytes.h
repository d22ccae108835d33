#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>

/// Holds a copy of the bytes of one value without allocating memory.
class ValueBytes
{
public:
    /// No value is longer than this.
    static constexpr std::size_t Capacity = 128;

    constexpr ValueBytes() = default;
    /// Starts with this many zeros.
    constexpr explicit ValueBytes(std::size_t size) : m_size(size)
    {
        if (size > Capacity)
            throw std::length_error("The value is too long");
    }
    constexpr ValueBytes(std::span<const std::uint8_t> bytes) : ValueBytes(bytes.size())
    {
        std::copy(bytes.begin(), bytes.end(), m_bytes.begin());
    }

    constexpr std::size_t size() const { return m_size; }
    constexpr std::uint8_t* data() { return m_bytes.data(); }
    constexpr const std::uint8_t* data() const { return m_bytes.data(); }
    constexpr auto begin() { return m_bytes.begin(); }
    constexpr auto begin() const { return m_bytes.begin(); }
    constexpr auto end() { return m_bytes.begin() + m_size; }
    constexpr auto end() const { return m_bytes.begin() + m_size; }

    friend constexpr bool operator==(const ValueBytes& left, const ValueBytes& right)
    {
        return std::equal(left.begin(), left.end(), right.begin(), right.end());
    }

private:
    std::array<std::uint8_t, Capacity> m_bytes{};
    std::size_t m_size = 0;
};
