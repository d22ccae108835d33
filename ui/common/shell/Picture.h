#pragma once

#include <QPixmap>
#include <string_view>

/// The picture of a file, made smaller where it is higher than the limit. Null when the file holds none.
QPixmap LoadPicture(std::u16string_view path, int maximumHeight);
