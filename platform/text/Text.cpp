#include "platform/text/Text.h"

#include <utility>

Text::Text(const char16_t* text) : m_characters(text ? std::make_shared<const std::u16string>(text) : nullptr) {}

Text::Text(std::u16string_view text) : m_characters(std::make_shared<const std::u16string>(text)) {}

Text::Text(std::u16string text) : m_characters(std::make_shared<const std::u16string>(std::move(text))) {}

std::u16string_view Text::View() const noexcept
{
    return m_characters ? std::u16string_view(*m_characters) : std::u16string_view();
}
