#pragma once

#include <compare>
#include <cstdint>
#include <string_view>

/// The version of the communication documents.
struct SchemaVersion
{
    std::uint32_t major = 0;
    std::uint32_t minor = 0;
    std::uint32_t release = 0;
    std::uint32_t build = 0;

    /// Schemas write 1.2.1.0 as "1.21". What is wrong with the text is logged; the result is then 0.0.0.0.
    static SchemaVersion Parse(std::u16string_view text);

    friend auto operator<=>(const SchemaVersion&, const SchemaVersion&) = default;
};
