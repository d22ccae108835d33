#include "platform/window/EventLoop.h"

#include "platform/com/ComError.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Clock.h"

#include <QAbstractButton>
#include <QApplication>
#include <QDeadlineTimer>
#include <QDialog>
#include <QKeyEvent>
#include <QMessageBox>
#include <QThread>
#include <QTimer>
#include <algorithm>
#include <optional>
#include <utility>

using Threading::Apartment;

namespace {

/// Shorter waits would only make the window flicker.
constexpr std::chrono::milliseconds patience(300);

/// Whoever writes or clicks without looking up rarely pauses for longer. By then, a held key has also begun to repeat.
constexpr std::chrono::milliseconds longestPause(700);

const QEvent::Type wakeEvent = static_cast<QEvent::Type>(QEvent::registerEventType());

/// This is the event loop of the `QApplication`, while there is one.
std::shared_ptr<EventLoop> current;

/// Returns the key or mouse button of an event, or nothing when the keyboard only repeats it.
std::optional<EventLoop::Switch> GetSwitch(const QEvent& event)
{
    switch (event.type()) {
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (const auto& key = static_cast<const QKeyEvent&>(event); !key.isAutoRepeat())
            return EventLoop::Switch(Qt::NoButton, key.key());
        return std::nullopt;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
        return EventLoop::Switch(static_cast<const QMouseEvent&>(event).button(), 0);
    default:
        return std::nullopt;
    }
}

bool IsOtherInput(QEvent::Type type)
{
    switch (type) {
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
    case QEvent::ShortcutOverride:
    case QEvent::Shortcut:
    case QEvent::InputMethod:
    case QEvent::Wheel:
    case QEvent::ContextMenu:
    case QEvent::TouchBegin:
    case QEvent::TabletPress:
    case QEvent::Drop:
        return true;
    default:
        return false;
    }
}

} // namespace

EventLoop::EventLoop()
{
    qApp->installEventFilter(this);
    m_patience.setSingleShot(true);
    m_patience.setInterval(patience);
    connect(&m_patience, &QTimer::timeout, this, [this] { ReportBusy(m_waits > 0); });
}

void EventLoop::Join()
{
    const auto* const application = qobject_cast<QApplication*>(QCoreApplication::instance());
    if (!application || application->thread() != QThread::currentThread())
        throw ComError(RPC_E_WRONG_THREAD);
    if (current)
        return;

    current.reset(new EventLoop);
    Apartment::Current()->SetEventLoop(current);
    qAddPostRoutine([] {
        Apartment::Current()->SetEventLoop(nullptr);
        // Another thread may still hold the loop, and must not be the one that destroys it: Qt would create data for
        // that thread, which are lost when the process ends first. So the loop is never destroyed.
        static auto& ended = *new std::vector<std::shared_ptr<EventLoop>>;
        ended.push_back(std::exchange(current, nullptr));
    });
}

void EventLoop::Wake()
{
    if (!m_isWoken.exchange(true))
        QCoreApplication::postEvent(this, new QEvent(wakeEvent));
}

bool EventLoop::event(QEvent* event)
{
    if (event->type() != wakeEvent)
        return QObject::event(event);
    if (m_waits == 0) { // else the wait serves the calls itself
        m_isWoken = false;
        ReportBusy(false);
        Apartment::Current()->ServeCalls();
    }
    return true;
}

void EventLoop::ProcessEvents(std::chrono::milliseconds longest)
{
    const std::chrono::milliseconds duration = std::min<std::chrono::milliseconds>(longest, std::chrono::hours(1));
    const QDeadlineTimer deadline(duration);
    QTimer lastRound;
    lastRound.start(duration);

    ++m_waits;
    if (!m_isBusy && !m_patience.isActive())
        m_patience.start();
    if (duration.count() == 0)
        QCoreApplication::processEvents();
    while (!m_isWoken && !deadline.hasExpired())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    --m_waits;

    m_isWoken = m_waits > 0; // the note may have been meant for the wait around this one
    if (m_waits > 0)
        return;
    // Some calls may be left at the end of the wait. Qt's loop handles them.
    QCoreApplication::postEvent(this, new QEvent(wakeEvent));
    for (HeldEvent& held : std::exchange(m_heldReleases, {}))
        if (held.receiver)
            QCoreApplication::postEvent(held.receiver, held.event.release());
}

/// The user may be writing when a message comes up, and his next key would answer it unread. So a message takes no keys
/// until the keyboard has rested. A letter shows that he hasn't seen it yet, and nobody answers by holding a key.
bool EventLoop::IsTooEarly(const QObject& receiver, const QEvent& event)
{
    const auto* const widget = qobject_cast<const QWidget*>(&receiver);
    if (!widget || !qobject_cast<const QMessageBox*>(widget->window()))
        return false;
    const std::chrono::milliseconds now = GetClock().Now();
    if (event.type() == QEvent::Show)
        m_lastUnrest = now;
    // The tool may ask for a text in a message of its own.
    if (event.type() != QEvent::KeyPress || widget->testAttribute(Qt::WA_InputMethodEnabled))
        return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    const QString text = key.text();
    const bool isLetter = !text.isEmpty() && text.front().isPrint() && text != " ";
    const bool isTooEarly = isLetter || key.isAutoRepeat() || now - m_lastUnrest < longestPause;
    if (isTooEarly) // The keys that follow may count on this one, as Enter does on Tab.
        m_lastUnrest = now;
    return isTooEarly;
}

/// Some users double-click on everything, or click again when nothing seems to happen. By then, a window or list may
/// have closed, or the next question is there, and a button that they don't mean is in the same place. It takes no
/// clicks yet. Neither does a message that has just come up.
bool EventLoop::IsStrayClick(const QObject& receiver, const QEvent& event)
{
    // The window gets a click before its widgets, and gives the focus to one of them.
    if (!receiver.isWindowType())
        return false;
    if (event.type() == QEvent::MouseButtonDblClick)
        return m_isStrayClick; // The window has just got the press of the same click.
    if (event.type() != QEvent::MouseButtonPress)
        return false;

    const std::chrono::milliseconds now = GetClock().Now();
    const QPoint place = static_cast<const QMouseEvent&>(event).globalPosition().toPoint();
    // The mouse may slip.
    const bool isSamePlace = (place - m_lastPlace).manhattanLength() < 2 * QApplication::startDragDistance();
    const bool hasGone = !m_lastClicked || !m_lastClicked->isVisible();
    const QWidget* const target = QApplication::widgetAt(place);
    const bool isInMessage = target && qobject_cast<const QMessageBox*>(target->window());
    m_isStrayClick =
        qobject_cast<const QAbstractButton*>(target) &&
        (isInMessage ? now - m_lastUnrest < longestPause : now - m_lastClick < longestPause && isSamePlace && hasGone);
    if (m_isStrayClick)
        return true;
    m_lastClick = now;
    m_lastPlace = place;
    m_lastClicked = target;
    return false;
}

/// If a key or button was pressed before the wait, its release is delivered afterwards. Otherwise the widget would
/// believe that it is still pressed. All other input during the wait is discarded.
bool EventLoop::eventFilter(QObject* receiver, QEvent* event)
{
    if (IsTooEarly(*receiver, *event) || IsStrayClick(*receiver, *event))
        return true;
    const bool isWaiting = m_waits > 0;
    const std::optional<Switch> pressed = GetSwitch(*event);
    if (!pressed)
        return isWaiting && IsOtherInput(event->type());

    const bool isRelease = event->type() == QEvent::KeyRelease || event->type() == QEvent::MouseButtonRelease;
    if (!isRelease) {
        if (isWaiting)
            m_lostPresses.insert(*pressed);
        else
            m_lostPresses.erase(*pressed);
        return isWaiting;
    }
    if (m_lostPresses.erase(*pressed) > 0)
        return true;
    if (isWaiting)
        m_heldReleases.push_back({receiver, std::unique_ptr<QEvent>(event->clone())});
    return isWaiting;
}

bool EventLoop::IsWaiting()
{
    return current && current->m_waits > 0;
}

void EventLoop::SetBusyHandler(std::function<void(bool isBusy)> handler)
{
    Join();
    current->m_busyHandler = std::move(handler);
}

void EventLoop::ReportBusy(bool isBusy)
{
    m_patience.stop();
    if (std::exchange(m_isBusy, isBusy) != isBusy && m_busyHandler)
        m_busyHandler(isBusy);
}

int EventLoop::RunModal(std::unique_ptr<QDialog> dialog)
{
    Join();
    return current->Show(std::move(dialog));
}

int EventLoop::Show(std::unique_ptr<QDialog> dialog)
{
    const QPointer<QDialog> shown(dialog.release()); // its parent may delete it while it is open
    shown->setAttribute(Qt::WA_WindowPropagation);   // it looks like its parent
    const int waits = std::exchange(m_waits, 0);     // its own input must reach it
    ReportBusy(false);
    auto heldReleases = std::exchange(m_heldReleases, {});
    m_isWoken = false; // a wait may have taken the note, and serves nothing now
    Wake();            // other calls may have come together with the one that shows the dialog
    const int result = shown->exec();
    m_lastUnrest = GetClock().Now(); // The user sees a message below this one only now.
    m_waits = waits;
    m_heldReleases = std::move(heldReleases);
    m_isWoken = waits > 0;
    if (waits > 0)
        m_patience.start();
    delete shown.data();
    return result;
}
