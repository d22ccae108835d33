#pragma once

#include <string>
#include <string_view>

/// Returns the path of the picture that a text names. The text may give it relative to the library's folder. The path
/// is empty when the text is.
std::u16string GetPicturePath(std::u16string_view textKey);
