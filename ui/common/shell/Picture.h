#pragma once

#include <QPixmap>
#include <string_view>

/// Loads a picture and shrinks it to the maximum height. Returns a null picture when the file can't be loaded.
QPixmap LoadPicture(std::u16string_view path, int maximumHeight);

/// Shrinks a picture to the maximum height.
QPixmap FitPicture(QPixmap picture, int maximumHeight);
