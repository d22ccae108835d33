#include "ui/common/shell/StatusArea.h"

#include "platform/window/Look.h"
#include "platform/window/QtText.h"
#include "ui/common/controls/IconCache.h"
#include "ui/common/controls/TextResource.h"
#include "ui/common/controls/UIController.h"
#include "ui/common/controls/UIEvents.h"

#include <QLabel>
#include <QMouseEvent>
#include <QProgressBar>
#include <QTimer>
#include <algorithm>
#include <iterator>
#include <span>

namespace {

constexpr int areaHeight = 24;
constexpr int iconPlace = 4, textPlace = 26;
constexpr int narrowPane = 24;
/// The last pane takes the remaining width.
constexpr int paneWidths[] = {120, narrowPane, 136, narrowPane, narrowPane, narrowPane, narrowPane, 140, 100, 0};

constexpr std::int32_t communicationIcons[] = {16, 44};

/// Returns the position of the name, or -1.
std::int32_t FindName(std::span<const std::u16string_view> names, std::u16string_view name)
{
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<std::int32_t>(found - names.begin());
}

} // namespace

ShownDeviceState ShownDeviceStateOf(std::u16string_view dtmState)
{
    constexpr std::u16string_view names[] = {u"Online",           u"",       u"GoingOnline", u"GoingOffline",
                                             u"CommunicationSet", u"Aborted"};
    const std::int32_t state = FindName(names, dtmState);
    return state == -1 ? ShownDeviceState::Disconnected : ShownDeviceState(state);
}

CStatusArea::CStatusArea(IUIController& controller, QWidget* parent)
    : CStrip(parent, areaHeight)
    , m_controller(controller)
    , m_progress(new QProgressBar(this))
    , m_endOfCommunication(new QTimer(this))
{
    for (Pane& pane : m_panes) {
        pane.area = new QWidget(this);
        pane.icon = new QLabel(pane.area);
        pane.text = new QLabel(pane.area);
        pane.text->setTextFormat(Qt::PlainText);
    }
    m_progress->setTextVisible(false);
    m_progress->hide();

    m_endOfCommunication->setSingleShot(true);
    m_endOfCommunication->setInterval(100);
    connect(m_endOfCommunication, &QTimer::timeout, this, [this] {
        m_communicationIcon = Nothing;
        Show(Communication, {Nothing, Nothing});
    });
    m_endOfText = new QTimer(this);
    m_endOfText->setSingleShot(true);
    m_endOfText->setInterval(5000);
    connect(m_endOfText, &QTimer::timeout, this, [this] { SetText({}); });
    SetDeviceState(ShownDeviceState::Disconnected);
}

void CStatusArea::Show(PaneId pane, Content content)
{
    const Pane& shown = m_panes[pane];
    const std::u16string text =
        content.textId == Nothing
            ? std::u16string()
            : m_controller.GetTextResource().GetTextById(static_cast<std::uint32_t>(content.textId));
    const bool isNarrow = paneWidths[pane] == narrowPane;
    shown.icon->setPixmap(
        content.icon == Nothing ? QPixmap() : GetCachedIcon(content.icon).pixmap(QSize(16, 16), devicePixelRatioF()));
    shown.text->setText(isNarrow ? QString() : ToQt(text));
    SetToolTip(*shown.area, isNarrow ? std::u16string_view(text) : std::u16string_view());
}

template <std::size_t count>
void CStatusArea::Show(PaneId pane, const Content (&contents)[count], std::int32_t value)
{
    const bool isKnown = value >= 0 && value < static_cast<std::int32_t>(count);
    Show(pane, isKnown ? contents[value] : Content{Nothing, Nothing});
}

void CStatusArea::SetText(std::u16string_view text)
{
    m_endOfText->stop();
    m_panes[FreeText].text->setText(ToQt(text));
}

void CStatusArea::ClearTextSoon()
{
    m_endOfText->start();
}

void CStatusArea::SetDeviceState(ShownDeviceState state)
{
    constexpr Content contents[] = {{5, 0}, {2, 1}, {4, 41}, {3, 42}, {38, 43}, {1, 44}};
    Show(Connection, contents, static_cast<std::int32_t>(state));
}

void CStatusArea::SetDataSource(DataSource source)
{
    constexpr Content contents[] = {{6, 8}, {7, 9}, {8, 10}, {9, 11}, {39, 33}, {40, 34}};
    Show(Source, contents, static_cast<std::int32_t>(source));
}

void CStatusArea::SetDataState(ViewsState state)
{
    constexpr Content contents[] = {{29, 37}, {30, 35}, {31, 39}};
    Show(WorstState, contents, static_cast<std::int32_t>(state));
}

void CStatusArea::SetDataSetStateByName(std::u16string_view name)
{
    const bool isDifferent = name == u"validModified" || name == u"invalidModified";
    Show(DataSetState, m_showsDataSetState && isDifferent ? Content{41, 40} : Content{Nothing, Nothing});
}

void CStatusArea::HideDataSetState()
{
    m_showsDataSetState = false;
    SetDataSetStateByName({});
}

void CStatusArea::SetCommunicating(bool isCommunicating)
{
    if (isCommunicating) {
        m_endOfCommunication->stop();
        m_communicationIcon = communicationIcons[m_communicationIcon == communicationIcons[0]];
        Show(Communication, {m_communicationIcon, 7});
    } else {
        Show(Communication, {m_communicationIcon, Nothing});
        m_endOfCommunication->start();
    }
}

void CStatusArea::SetDirectMode(bool isDirect)
{
    Show(DirectMode, isDirect ? Content{15, 26} : Content{Nothing, Nothing});
}

void CStatusArea::SetDiagnosisState(std::int32_t state)
{
    constexpr Content contents[] = {{42, 18}, {12, 13}, {13, 14}, {35, 15}, {11, 16}, {36, 17}};
    m_diagnosisState = state >= 0 && state < std::ssize(contents) ? state : Nothing;
    Show(Diagnosis, contents, state);
    UpdateDiagnosisCursor();
}

void CStatusArea::EnableDiagnosisClick(bool enable)
{
    m_isDiagnosisClickEnabled = enable;
    UpdateDiagnosisCursor();
}

void CStatusArea::UpdateDiagnosisCursor()
{
    const bool isLink = m_isDiagnosisClickEnabled && m_diagnosisState != Nothing;
    m_panes[Diagnosis].area->setCursor(isLink ? Qt::PointingHandCursor : Qt::ArrowCursor);
}

void CStatusArea::SetUserLevelByName(std::u16string_view name)
{
    constexpr std::u16string_view names[] = {u"observer",         u"operator",      u"maintenance",
                                             u"planningEngineer", u"administrator", u"oemService"};
    const std::int32_t level = FindName(names, name);
    Show(UserLevel, {Nothing, level == -1 ? Nothing : 45 + level});
}

void CStatusArea::ShowProgress(bool show)
{
    m_progress->setVisible(show);
}

void CStatusArea::SetProgressRange(std::int32_t low, std::int32_t high)
{
    m_progress->setRange(low, high);
}

void CStatusArea::SetProgressPos(std::int32_t position)
{
    m_progress->setValue(position);
}

std::int32_t CStatusArea::DeltaProgressPos(std::int32_t delta)
{
    const int former = std::max(m_progress->value(), m_progress->minimum()); // A new bar is below its range.
    SetProgressPos(std::clamp(former + delta, m_progress->minimum(), m_progress->maximum()));
    return former;
}

void CStatusArea::resizeEvent(QResizeEvent*)
{
    int left = 0;
    for (int i = 0; i < PaneCount; ++i) {
        const Pane& pane = m_panes[i];
        const int paneWidth = i == FreeText ? std::max(0, width() - left) : paneWidths[i];
        pane.area->setGeometry(left, 1, paneWidth, height() - 1);
        pane.icon->setGeometry(iconPlace, 3, 16, 16);
        pane.text->setGeometry(textPlace, 0, std::max(0, paneWidth - textPlace), height() - 1);
        left += paneWidth;
    }
    m_progress->setGeometry(m_panes[Progress].area->geometry().adjusted(2, 4, -2, -4));
}

void CStatusArea::mousePressEvent(QMouseEvent* event)
{
    if (!m_isDiagnosisClickEnabled || m_diagnosisState == Nothing ||
        !m_panes[Diagnosis].area->geometry().contains(event->pos()))
        return;
    CStatusAreaEvent click(Diagnosis, m_diagnosisState);
    m_controller.HandleEvent(click);
}
