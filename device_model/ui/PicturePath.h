#pragma once

#include <string>
#include <string_view>

/// The path of the picture that a text names. It is relative to the folder of the library. Empty when there is none.
std::u16string GetPicturePath(std::u16string_view textKey);
