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

/// How a value stands, the worst last.
enum class DataState : std::int32_t
{
    Normal = 0,
    /// Read from the device again and again.
    Refreshing = 1,
    InstanceDataSet = 2,
    Modified = 3,
    SemanticError = 4,
    NotAvailable = 5,
};

/// That of all texts. Gauges and charts have other sizes.
QFont ControlFont(Font font = Font::Plain, int pixels = 12);

/// Gives a user interface its colours and its font, which all widgets inside inherit. Call it on the outermost.
void ApplyLook(QWidget& root);

/// Gives a text field, list or date the look of its state. Call it when that or the right to edit changes, not with
/// every value.
void ShowFieldState(QWidget& field, DataState state, bool isEditable);

/// In pixels, in the font of `ControlFont`. All layouts go by it.
int TextWidth(std::u16string_view text, Font font = Font::Plain);

/// For tests, which then know all positions. Null brings the fonts back.
void SetTextMeasure(std::function<int(std::u16string_view, Font)> measure);

/// Shows the text as it stands, whatever markup it seems to hold, in lines of at most 300 pixels.
void SetToolTip(QWidget& widget, std::u16string_view text);
