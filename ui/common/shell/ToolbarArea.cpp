#include "ui/common/shell/ToolbarArea.h"

#include "platform/window/Look.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/controls/UIEvents.h"
#include "ui/common/shell/Picture.h"

#include <QFrame>
#include <QHBoxLayout>
#include <QToolButton>
#include <algorithm>

namespace {

constexpr std::size_t longestToolTip = 255;
constexpr std::uint32_t disabledText = 27;

} // namespace

CToolbarArea::CToolbarArea(IUIController& controller, QWidget* parent)
    : QWidget(parent), m_controller(controller), m_layout(new QHBoxLayout(this))
{
    setFixedHeight(28);
    m_layout->setContentsMargins(4, 2, 4, 2);
    m_layout->setSpacing(1);
    m_layout->setAlignment(Qt::AlignLeft);
}

void CToolbarArea::AddIconButton(std::int32_t commandId, const QIcon& icon, ButtonType type,
                                 std::u16string_view toolTip)
{
    auto* const widget = new QToolButton(this);
    widget->setAutoRaise(true);
    widget->setFocusPolicy(Qt::NoFocus);
    widget->setIconSize({16, 16});
    widget->setIcon(icon);
    widget->setFixedSize(24, 24);
    widget->setCheckable(type == ButtonType::Checked || type == ButtonType::Unchecked);
    widget->setChecked(type == ButtonType::Checked);
    connect(widget, &QToolButton::clicked, this, [this, commandId, widget] {
        CActionEvent event(commandId);
        if (widget->isCheckable())
            event.state = widget->isChecked() ? CActionEvent::State::Checked : CActionEvent::State::Unchecked;
        m_controller.HandleEvent(event);
    });
    m_layout->addWidget(widget);

    std::u16string shortToolTip(toolTip.substr(0, longestToolTip));
    if (toolTip.size() > longestToolTip)
        shortToolTip += u"...";
    m_buttons.push_back({commandId, std::move(shortToolTip), widget});
    Enable(m_buttons.back(), type != ButtonType::Disabled);
}

void CToolbarArea::AddFileButton(std::int32_t commandId, std::u16string_view path, ButtonType type,
                                 std::u16string_view toolTip)
{
    const QPixmap picture = LoadPicture(path, 16);
    if (!picture.isNull())
        AddIconButton(commandId, picture, type, toolTip);
}

void CToolbarArea::AddSeparator()
{
    auto* const line = new QFrame(this);
    line->setFrameStyle(QFrame::VLine | QFrame::Plain);
    line->setForegroundRole(QPalette::Mid);
    m_layout->addWidget(line);
}

void CToolbarArea::DeleteButton(std::int32_t commandId)
{
    const auto button = std::ranges::find(m_buttons, commandId, &Button::id);
    if (button == m_buttons.end())
        return;
    // A click can remove its own button, so the button is deleted only after the click.
    button->widget->hide();
    button->widget->deleteLater();
    m_buttons.erase(button);
}

void CToolbarArea::EnableButton(std::int32_t commandId, bool enable)
{
    const auto button = std::ranges::find(m_buttons, commandId, &Button::id);
    if (button != m_buttons.end())
        Enable(*button, enable);
}

void CToolbarArea::Enable(const Button& button, bool enable)
{
    button.widget->setEnabled(enable);
    SetToolTip(*button.widget, enable ? button.toolTip : m_controller.GetTextResource().GetTextById(disabledText));
}
