#include "ui/common/controls/ButtonControl.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/PushButton.h"

namespace {

constexpr QSize usualSize{180, 24};
constexpr int textMargins = 16;

} // namespace

CFdtButtonControl::CFdtButtonControl(const ControlDescription& description, IApplicationView& view,
                                     IUIController* controller)
    : CFdtControlBase(description, view, controller), m_actionId(description.actionId), m_button(new PushButton(this))
{
    SetWidth(usualSize.width());
    connect(m_button, &QPushButton::clicked, this, [this] { RaiseAction(m_actionId); });
    SetControlData(ControlData(description.element));
}

void CFdtButtonControl::UpdateEnableState()
{
    m_button->setEnabled(IsEditable());
}

void CFdtButtonControl::ApplyData(const ControlData& answer)
{
    if (answer.toolTip)
        SetToolTip(*m_button, *answer.toolTip);
    ApplyEnabled(answer);
    if (!answer.label)
        return;
    m_button->setText(ToQtLabel(*answer.label));
    SetWidth(std::max(width(), TextWidth(*answer.label) + textMargins));
}

void CFdtButtonControl::SetWidth(int width)
{
    m_button->resize(width, usualSize.height());
    resize(m_button->size());
}
