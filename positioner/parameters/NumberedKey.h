/*
 * Joins two literals and a decimal number into a UTF-16 key at compile time. KeyPart carries a
 * literal as a template argument, NumberedKeyText builds the characters, and NumberedKey is a view
 * of them. The characters sit in a static array, so the view stays valid for the whole run.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

template <std::size_t Size> struct KeyPart
{
    // Leaves out the closing null of the literal. The joined key therefore has no null at its end
    // and must be used with its size.
    static constexpr std::size_t length = Size - 1;
    // Must stay public, since a class type can be a template argument only if its members are
    // public.
    char16_t text[Size];

    consteval KeyPart(const char16_t (&literal)[Size]) { std::copy_n(literal, Size, text); }
};

template <KeyPart Begin, std::uint32_t Number, KeyPart End> struct NumberedKeyText
{
    // Starts at 1 so that the number 0 gets a digit too. For 251, rest goes to 25 and then 2,
    // which gives 3.
    static constexpr std::size_t digits = [] {
        std::size_t count = 1;
        for (auto rest = Number; rest >= 10; rest /= 10)
            ++count;
        return count;
    }();

    static constexpr auto text = [] {
        std::array<char16_t, Begin.length + digits + End.length> key{};
        std::copy_n(Begin.text, Begin.length, key.begin());
        auto rest = Number;
        // Fills the digits from the right: for 16 after a prefix of two characters, slot 3 gets 6
        // and slot 2 gets 1. The loop ends at the prefix and not when rest is 0, so a lone 0 is
        // written as well.
        for (auto position = Begin.length + digits; position > Begin.length; rest /= 10)
            key[--position] = static_cast<char16_t>(u'0' + rest % 10);
        std::copy_n(End.text, End.length, key.begin() + Begin.length + digits);
        return key;
    }();
};

/// Makes a text key with a number in it at compile time: `NumberedKey<u"DIGIT_", 5>`.
template <KeyPart Begin, std::uint32_t Number, KeyPart End = u"">
inline constexpr std::u16string_view NumberedKey{NumberedKeyText<Begin, Number, End>::text.data(),
                                                 NumberedKeyText<Begin, Number, End>::text.size()};
