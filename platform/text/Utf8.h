#pragma once

#include <string>
#include <string_view>

/// Files, standard exceptions and the operating system use UTF-8. Everything else uses UTF-16. Malformed characters
/// become U+FFFD in both directions.
std::string ToUtf8(std::u16string_view text);
std::u16string FromUtf8(std::string_view text);
