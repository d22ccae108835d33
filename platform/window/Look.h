#pragma once

#include <QFont>
#include <QRgb>
#include <QString>
#include <cstdint>
#include <functional>
#include <string_view>

class QWidget;

namespace Colour {
constexpr QRgb Page = 0xffe9ebee, Field = 0xffffffff, Plate = 0xffd9dde2, Line = 0xffb9c0c7;
constexpr QRgb Ink = 0xff1f252b, Quiet = 0xff56606a, Faint = 0xff76808a, Accent = 0xff2f6396, Selected = 0xffc6d5e5;
constexpr QRgb Wrong = 0xffb3261e, WrongField = 0xfffbe3e0, ChangedField = 0xffdfeaf5;
} // namespace Colour

enum class Font
{
    Plain,
    Bold,
};

/// Returns the font of all texts. Gauges and charts use other sizes.
QFont ControlFont(Font font = Font::Plain, int pixels = 12);

/// Sets the colours and the font of a user interface. Call it for the outermost widget, as all others inherit them.
void ApplyLook(QWidget& root);

/// Returns the width in pixels in the font of `ControlFont`. All layouts use it.
int TextWidth(std::u16string_view text, Font font = Font::Plain);

/// Lets tests set the widths of texts, so that positions don't depend on fonts. Null restores the fonts.
void SetTextMeasure(std::function<int(std::u16string_view, Font)> measure);

/// Shows the text in lines of at most 300 pixels. Markup in it is shown as plain text.
void SetToolTip(QWidget& widget, std::u16string_view text);
