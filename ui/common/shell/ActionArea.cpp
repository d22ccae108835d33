#include "ui/common/shell/ActionArea.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/controls/PushButton.h"
#include "ui/common/controls/UIEvents.h"
#include "ui/common/shell/Picture.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QLabel>
#include <algorithm>
#include <ranges>

namespace {

constexpr int areaHeight = 46, gap = 10;
constexpr QSize buttonSize(100, 28);
constexpr int logoHeight = areaHeight - 2 * gap;
constexpr std::int32_t helpIcon = 45;

/// A click can remove its own button, so the button is deleted only after the click.
void Remove(PushButton& button)
{
    button.hide();
    button.deleteLater();
}

} // namespace

CActionArea::CActionArea(CUIController& controller, QWidget* parent)
    : CStrip(parent, areaHeight), m_controller(controller), m_logo(new QLabel(this)), m_help(new PushButton(this))
{
    m_logo->setTextFormat(Qt::PlainText);
    m_logo->move(gap, gap);
    m_logo->hide();
    m_help->setIcon(GetCachedIcon(helpIcon));
    m_help->setIconSize({32, 32});
    m_help->setFlat(true);
    m_help->setCursor(Qt::PointingHandCursor);
    m_help->resize(34, 34);
    m_help->hide();
    connect(m_help, &QPushButton::clicked, this, [this] { m_controller.ShowHelpOfActiveView(); });
}

bool CActionArea::AddAction(std::int32_t actionId, std::u16string_view label, Side side, QSize size)
{
    if (FindButton(actionId))
        return false;
    auto* const button = new PushButton(this);
    button->setText(ToQtLabel(label));
    button->resize(size);
    connect(button, &QPushButton::clicked, this, [this, actionId] {
        CActionEvent event(actionId);
        m_controller.HandleEvent(event);
    });
    button->show();
    m_actions.push_back({actionId, side, button});
    Arrange();
    return true;
}

bool CActionArea::AddActionButton(std::int32_t actionId, std::u16string_view label, Side side, bool fitToText)
{
    const int width = fitToText ? std::max(buttonSize.width(), TextWidth(label) + 10) : buttonSize.width();
    return AddAction(actionId, label, side, {width, buttonSize.height()});
}

bool CActionArea::RemoveAction(std::int32_t actionId)
{
    const auto action = std::ranges::find(m_actions, actionId, &Action::id);
    if (action == m_actions.end())
        return false;
    Remove(*action->button);
    m_actions.erase(action);
    Arrange();
    return true;
}

void CActionArea::RemoveAllActions()
{
    for (const Action& action : m_actions)
        Remove(*action.button);
    m_actions.clear();
}

void CActionArea::EnableAction(std::int32_t actionId, bool enable)
{
    PushButton* const button = FindButton(actionId);
    if (!button)
        return;
    // Qt would pass the focus on to some field, and the user's next key would change it.
    CApplicationViewBase* const view = m_controller.GetActiveView();
    if (!enable && button->hasFocus() && view)
        view->setFocus();
    button->setEnabled(enable);
}

void CActionArea::EnableAllActions(bool enable)
{
    for (const Action& action : m_actions)
        EnableAction(action.id, enable);
}

bool CActionArea::SetActionText(std::u16string_view label, std::int32_t actionId)
{
    PushButton* const button = FindButton(actionId);
    if (button)
        button->setText(ToQtLabel(label));
    return button != nullptr;
}

bool CActionArea::SetLogoBitmap(std::u16string_view path)
{
    QPixmap picture = LoadPicture(path, logoHeight);
    if (picture.isNull())
        return false;
    // The corner has the background colour, which becomes transparent.
    picture.setMask(picture.createMaskFromColor(picture.toImage().pixelColor(0, 0)));
    m_logo->setPixmap(picture);
    m_logo->show();
    Arrange();
    return true;
}

void CActionArea::SetLogoText(std::u16string_view text, const QFont& font, QColor colour)
{
    QFont fitted = font;
    fitted.setPixelSize(logoHeight * 3 / 4);
    m_logo->setFont(fitted);
    QPalette palette;
    palette.setColor(QPalette::WindowText, colour);
    m_logo->setPalette(palette);
    m_logo->setText(ToQt(text));
    m_logo->setVisible(!text.empty());
    Arrange();
}

void CActionArea::ShowHelpButton(bool show)
{
    m_help->setVisible(show);
    Arrange();
}

void CActionArea::resizeEvent(QResizeEvent*)
{
    Arrange();
}

PushButton* CActionArea::FindButton(std::int32_t actionId) const
{
    const auto action = std::ranges::find(m_actions, actionId, &Action::id);
    return action == m_actions.end() ? nullptr : action->button;
}

void CActionArea::Arrange()
{
    int right = width();
    const auto placeRight = [&](QWidget& widget) {
        right -= widget.width() + gap;
        widget.move(right, (height() - widget.height()) / 2);
    };
    if (!m_help->isHidden())
        placeRight(*m_help);
    for (const Action& action : m_actions | std::views::reverse) {
        if (action.side == Side::Right)
            placeRight(*action.button);
    }

    // Buttons without room on the left stay hidden until the window is wider.
    m_logo->adjustSize();
    int left = m_logo->isHidden() ? 0 : m_logo->width() + gap + 3;
    for (const Action& action : m_actions) {
        if (action.side != Side::Left)
            continue;
        left += gap;
        action.button->move(left, (height() - action.button->height()) / 2);
        left += action.button->width();
        action.button->setVisible(left < right - 2 * gap);
    }
}
