#pragma once

#include <string_view>

// These follow Unicode, and don't depend on the process locale.

char16_t ToLower(char16_t letter);
bool EqualsIgnoringCase(std::u16string_view text, std::u16string_view other);
