/*
 * Lays out a wrapping label with a button to its right, which raises the description's action on a
 * click. Answers arrive in ApplyData, where a missing label, text or tooltip keeps the present
 * one, and the button grows in steps to fit its text.
 */
#include "ui/common/controls/LabelButtonControl.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/ImageControl.h"
#include "ui/common/controls/PushButton.h"
#include "ui/common/controls/ValueControl.h"

#include <QLabel>

CFdtLabelButtonControl::CFdtLabelButtonControl(const ControlDescription& description, IApplicationView& view,
                                               IUIController* controller)
    : CFdtControlBase(description, view, controller)
    , m_actionId(description.actionId)
    , m_label(AddLabel(this, {0, 0, CValueControl::labelWidth, 32}, Qt::AlignTop))
    , m_button(new PushButton(this))
{
    m_label->setWordWrap(true);
    m_label->setText(ToQt(description.label));
    m_button->setGeometry(CValueControl::labelWidth + 26, 0, 150, 24);
    if (const std::u16string icon(description.element.GetAttribute(u"icon")); !icon.empty())
        m_button->setIcon(QIcon(FindPicture(icon)));
    connect(m_button, &QPushButton::clicked, this, [this] { RaiseAction(m_actionId); });
    SetControlData(ControlData(description.element));
    // The size is taken last, so that it covers the button at the width it has by then.
    resize(childrenRect().size());
}

void CFdtLabelButtonControl::UpdateEnableState()
{
    m_button->setEnabled(IsEditable());
}

void CFdtLabelButtonControl::SetButtonText(std::u16string_view text)
{
    // The text gets 30 % of extra room. A text 200 pixels wide needs 260, so a button of 150 grows
    // to 225 and then to 300. It doesn't shrink again for a shorter text.
    const int needed = TextWidth(text) * 13 / 10;
    int width = m_button->width();
    while (width < needed)
        width += 75;
    m_button->resize(width, m_button->height());
    m_button->setText(ToQtLabel(text));
}

void CFdtLabelButtonControl::ApplyData(const ControlData& answer)
{
    if (answer.toolTip)
        SetToolTip(*m_button, *answer.toolTip);
    ApplyEnabled(answer);
    if (answer.label)
        m_label->setText(ToQt(*answer.label));
    if (answer.buttonText)
        SetButtonText(*answer.buttonText);
}
