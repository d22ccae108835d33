#pragma once

#include <string_view>

// Letter case by Unicode, whatever the process locale is.

char16_t ToLower(char16_t letter);
bool EqualsIgnoringCase(std::u16string_view text, std::u16string_view other);
