#include "ui/common/controls/TextLabels.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"

#include <QLabel>
#include <QPainter>

CFdtCaptionControl::CFdtCaptionControl(const ControlDescription& description, IApplicationView& view,
                                       IUIController* controller)
    : CFdtControlBase(description, view, controller), m_text(description.label)
{
    resize(description.ChooseSize({400, 20}));
}

void CFdtCaptionControl::ApplyData(const ControlData& answer)
{
    if (answer.label)
        m_text = *answer.label;
    update();
}

void CFdtCaptionControl::SetLayoutWidth(int width)
{
    m_lineEnd = width;
    resize(std::max(width, this->width()), height());
    update();
}

void CFdtCaptionControl::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setFont(ControlFont(Font::Bold));
    painter.drawText(rect(), Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine,
                     painter.fontMetrics().elidedText(ToQt(m_text), Qt::ElideRight, width()));
    const int lineStart = m_text.empty() ? 0 : TextWidth(m_text + u" ", Font::Bold);
    if (lineStart < m_lineEnd)
        painter.fillRect(QRect(lineStart + 2, height() / 2, m_lineEnd - lineStart - 4, 1), QColor(Colour::Line));
}

CFdtStaticTextControl::CFdtStaticTextControl(const ControlDescription& description, IApplicationView& view,
                                             IUIController* controller)
    : CFdtControlBase(description, view, controller)
    , m_smallestHeight(description.ChooseSize({400, 24}).height())
    , m_text(new QLabel(this))
{
    resize(description.ChooseSize({400, 24}));
    m_text->setTextFormat(Qt::PlainText);
    m_text->setWordWrap(true);
    m_text->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    // Menus and method pages use different attributes for the text.
    const std::u16string_view text = description.element.GetAttribute(Ui::Attribute::StaticText);
    SetLabel(text.empty() ? description.label : text);
}

void CFdtStaticTextControl::ApplyData(const ControlData& answer)
{
    if (answer.label)
        SetLabel(*answer.label);
}

void CFdtStaticTextControl::SetLabel(std::u16string_view text)
{
    m_text->setText(ToQt(text));
    resize(width(), std::max(m_smallestHeight, m_text->heightForWidth(width())));
    m_text->resize(size());
}
