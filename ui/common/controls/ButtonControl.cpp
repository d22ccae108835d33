#include "ui/common/controls/ButtonControl.h"

#include "platform/window/QtText.h"
#include "ui/common/controls/PushButton.h"
#include "ui/common/shell/UIController.h"

CFdtButtonControl::CFdtButtonControl(const ControlDescription& description, CApplicationViewBase& view,
                                     IUIController* controller)
    : CFdtControlBase(description, view, controller), m_actionId(description.actionId), m_button(new PushButton(this))
{
    m_button->resize(180, 24);
    resize(m_button->size());
    connect(m_button, &QPushButton::clicked, this, [this] { OnClicked(); });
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
    if (answer.label)
        m_button->SetPlainText(ToQt(*answer.label));
}

void CFdtButtonControl::OnClicked()
{
    if (!GetController() || AreEventsBlocked())
        return;
    CActionEvent event(m_actionId, GetTag());
    GetController()->HandleEvent(event);
}
