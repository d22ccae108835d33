#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Identifies a class, an interface or a request.
struct Guid
{
    std::uint32_t data1 = 0;
    std::uint16_t data2 = 0;
    std::uint16_t data3 = 0;
    std::array<std::uint8_t, 8> data4{};

    friend constexpr auto operator<=>(const Guid&, const Guid&) = default;
    constexpr bool IsNull() const { return *this == Guid{}; }

    /// Reads the 36 characters of "6b217ce4-2312-4405-8085-552215520f6d", with braces or without.
    static constexpr std::optional<Guid> Parse(std::u16string_view text);

    /// Returns a new random identifier.
    static Guid Create();

    /// Writes upper-case digits in braces.
    std::u16string ToString() const;
};

namespace GuidDetail {

constexpr int DigitValue(char16_t digit)
{
    if (digit >= u'0' && digit <= u'9')
        return digit - u'0';
    if (digit >= u'a' && digit <= u'f')
        return digit - u'a' + 10;
    if (digit >= u'A' && digit <= u'F')
        return digit - u'A' + 10;
    return -1;
}

} // namespace GuidDetail

constexpr std::optional<Guid> Guid::Parse(std::u16string_view text)
{
    if (text.size() == 38 && text.front() == u'{' && text.back() == u'}')
        text = text.substr(1, 36);
    if (text.size() != 36)
        return std::nullopt;

    std::array<std::uint8_t, 16> bytes{};
    int digits = 0;
    for (int i = 0; i < 36; ++i) {
        const bool isDash = i == 8 || i == 13 || i == 18 || i == 23;
        if (isDash != (text[i] == u'-'))
            return std::nullopt;
        if (isDash)
            continue;
        const int value = GuidDetail::DigitValue(text[i]);
        if (value < 0)
            return std::nullopt;
        bytes[digits / 2] = static_cast<std::uint8_t>(bytes[digits / 2] << 4 | value);
        ++digits;
    }

    Guid guid;
    guid.data1 = std::uint32_t(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
    guid.data2 = static_cast<std::uint16_t>(bytes[4] << 8 | bytes[5]);
    guid.data3 = static_cast<std::uint16_t>(bytes[6] << 8 | bytes[7]);
    for (int i = 0; i < 8; ++i)
        guid.data4[i] = bytes[8 + i];
    return guid;
}

/// Allows `u"6b217ce4-2312-4405-8085-552215520f6d"_guid`. A malformed text doesn't compile.
consteval Guid operator""_guid(const char16_t* text, std::size_t length)
{
    return Guid::Parse({text, length}).value();
}
