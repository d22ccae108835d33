#pragma once

#include <compare>
#include <cstdint>
#include <string_view>

/// Holds the version of the communication documents.
struct SchemaVersion
{
    std::uint32_t major = 0;
    std::uint32_t minor = 0;
    std::uint32_t release = 0;
    std::uint32_t build = 0;

    /// Schemas write 1.2.1.0 as "1.21". Logs a malformed text and returns 0.0.0.0 for it.
    static SchemaVersion Parse(std::u16string_view text);

    friend auto operator<=>(const SchemaVersion&, const SchemaVersion&) = default;
};
