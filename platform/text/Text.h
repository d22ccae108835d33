#pragma once

#include <compare>
#include <concepts>
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

/// Holds an immutable UTF-16 text, which may be absent. Copies share the characters.
///
/// An absent text equals an empty one; only `IsNull` tells them apart. Use this class between libraries and in
/// exceptions, and `std::u16string` to build a text.
class Text
{
public:
    Text() noexcept = default;
    Text(std::nullptr_t) noexcept {}
    Text(const char16_t* text);
    Text(std::u16string_view text);
    Text(std::u16string text);

    bool IsNull() const noexcept { return !m_characters; }
    bool IsEmpty() const noexcept { return View().empty(); }
    std::size_t Length() const noexcept { return View().size(); }

    std::u16string_view View() const noexcept;
    operator std::u16string_view() const noexcept { return View(); }
    std::u16string ToString() const { return std::u16string(View()); }

    friend bool operator==(const Text& left, const Text& right) noexcept { return left.View() == right.View(); }
    friend std::strong_ordering operator<=>(const Text& left, const Text& right) noexcept
    {
        return left.View() <=> right.View();
    }

    template <typename Other>
        requires(!std::same_as<Other, Text> && std::convertible_to<const Other&, std::u16string_view>)
    friend bool operator==(const Text& left, const Other& right) noexcept
    {
        return left.View() == std::u16string_view(right);
    }

private:
    std::shared_ptr<const std::u16string> m_characters;
};
