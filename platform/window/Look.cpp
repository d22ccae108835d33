#include "platform/window/Look.h"

#include "platform/window/QtText.h"

#include <QFontDatabase>
#include <QFontMetrics>
#include <QPalette>
#include <QWidget>
#include <utility>

namespace {

constexpr int toolTipWidth = 300;

struct Typeface
{
    const char* family;
    /// All typefaces are equally wide at these sizes.
    int pixels;
};

const Typeface& FindTypeface()
{
    static constexpr Typeface typefaces[] = {{"Liberation Sans", 12}, {"DejaVu Sans", 11}};
    static const Typeface& found = QFontDatabase::hasFamily(typefaces[0].family) ? typefaces[0] : typefaces[1];
    return found;
}

std::function<int(std::u16string_view, Font)>& Measure()
{
    static std::function<int(std::u16string_view, Font)> measure;
    return measure;
}

} // namespace

QFont ControlFont(Font font, int pixels)
{
    const Typeface& typeface = FindTypeface();
    QFont found(typeface.family);
    found.setPixelSize(pixels + typeface.pixels - 12);
    found.setBold(font == Font::Bold);
    return found;
}

void ApplyLook(QWidget& root)
{
    QPalette palette{QColor(Colour::Page)}; // Qt derives the other colours.
    for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        palette.setColor(role, Colour::Ink);
        palette.setColor(QPalette::Disabled, role, Colour::Faint);
    }
    palette.setColor(QPalette::Base, Colour::Field);
    palette.setColor(QPalette::Highlight, Colour::Accent);
    palette.setColor(QPalette::HighlightedText, Colour::Field);
    root.setPalette(palette);
    root.setFont(ControlFont());
    root.setAutoFillBackground(true);
}

int TextWidth(std::u16string_view text, Font font)
{
    if (Measure())
        return Measure()(text, font);
    return QFontMetrics(ControlFont(font)).horizontalAdvance(ToQt(text));
}

void SetTextMeasure(std::function<int(std::u16string_view, Font)> measure)
{
    Measure() = std::move(measure);
}

void SetToolTip(QWidget& widget, std::u16string_view text)
{
    if (text.empty())
        return widget.setToolTip({});
    const QString escaped = ToQt(text).toHtmlEscaped().replace('\n', "<br>");
    const bool isWide = TextWidth(text) > toolTipWidth;
    widget.setToolTip(QString("<table%1><tr><td>%2</td></tr></table>")
                          .arg(isWide ? QString(" width=%1").arg(toolTipWidth) : QString(), escaped));
}
