#pragma once

#include <string>
#include <string_view>

/// Files, standard exceptions and the operating system hold UTF-8; everything else is UTF-16.
/// What is malformed becomes U+FFFD, in both directions.
std::string ToUtf8(std::u16string_view text);
std::u16string FromUtf8(std::string_view text);
