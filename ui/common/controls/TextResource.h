#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// The texts of a user interface in the user's language. A text that is missing shows as "##" and its key.
class ITextResource
{
public:
    virtual ~ITextResource() = default;
    virtual std::u16string GetText(std::u16string_view key) const = 0;
    /// Returns the text of "UI_TEXT_" and the id. These texts exist in English even without a language file.
    virtual std::u16string GetTextById(std::uint32_t id) const = 0;
};
