#pragma once

#include "platform/threads/EventLoop.h"

#include <QObject>
#include <QPoint>
#include <QPointer>
#include <QTimer>
#include <atomic>
#include <functional>
#include <memory>
#include <set>
#include <utility>
#include <vector>

class QDialog;
class QWidget;

/// Connects Qt's event loop with the waits of its thread. Calls from other threads are handled while Qt runs the
/// thread, while the thread waits for something in the system, and while a dialog is open.
///
/// Keys and clicks during a wait are discarded on purpose.
class EventLoop : public QObject, public Threading::IEventLoop
{
public:
    /// Holds either a mouse button or a key.
    using Switch = std::pair<Qt::MouseButton, int>;

    /// Call it on the thread of the `QApplication`. Further calls do nothing. Throws a `ComError` on another thread and
    /// when there is no `QApplication`.
    static void Join();

    /// Always use this to show a dialog. During a wait, one that is shown by its own `exec` would get no input.
    /// Returns the result of `exec` and deletes the dialog.
    static int RunModal(std::unique_ptr<QDialog> dialog);

    /// Returns whether keys and clicks are being discarded.
    static bool IsWaiting();
    /// The handler is told when the user notices that his keys and clicks are discarded, and when they count again.
    /// There is one handler; an empty function removes it.
    static void SetBusyHandler(std::function<void(bool isBusy)> handler);

    // IEventLoop
    void Wake() override;
    void ProcessEvents(std::chrono::milliseconds longest) override;

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    struct HeldEvent
    {
        QPointer<QObject> receiver;
        std::unique_ptr<QEvent> event;
    };

    EventLoop();

    int Show(std::unique_ptr<QDialog> dialog);
    void ReportBusy(bool isBusy);
    bool IsTooEarly(const QObject& receiver, const QEvent& event);
    bool IsStrayClick(const QObject& receiver, const QEvent& event);

    std::atomic<bool> m_isWoken = false;
    /// Counts the nested calls of `ProcessEvents`.
    int m_waits = 0;
    /// One call of the user's often waits many times. This runs until Qt's loop gets its turn again.
    QTimer m_patience;
    bool m_isBusy = false;
    std::function<void(bool isBusy)> m_busyHandler;
    std::set<Switch> m_lostPresses;
    std::vector<HeldEvent> m_heldReleases;
    /// The time when a message came up, or when the user went on writing in it.
    std::chrono::milliseconds m_lastUnrest{};
    /// What the user has clicked on last. It may be gone by now.
    QPointer<const QWidget> m_lastClicked;
    QPoint m_lastPlace;
    std::chrono::milliseconds m_lastClick{};
    bool m_isStrayClick = false;
};
