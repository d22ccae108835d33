#pragma once

#include "platform/threads/EventLoop.h"

#include <QObject>
#include <QPointer>
#include <atomic>
#include <memory>
#include <set>
#include <utility>
#include <vector>

class QDialog;

/// Joins Qt's event loop to the waits of its thread: calls of other threads are served while Qt runs the thread, while
/// it waits for something in the system, and while a dialog is open.
///
/// What the user types and clicks during a wait is lost on purpose.
class EventLoop : public QObject, public Threading::IEventLoop
{
public:
    /// A mouse button, or a key.
    using Switch = std::pair<Qt::MouseButton, int>;

    /// Call it once on the thread of the `QApplication`; again does no harm. Throws a `ComError` on another thread, and
    /// when there is no `QApplication`.
    static void Join();

    /// THE way to show a dialog: one that is shown by its own `exec` within a wait would get no input.
    /// Returns what `exec` does, and deletes the dialog.
    static int RunModal(std::unique_ptr<QDialog> dialog);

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

    std::atomic<bool> m_isWoken = false;
    /// So many calls of `ProcessEvents` run within each other.
    int m_waits = 0;
    std::set<Switch> m_lostPresses;
    std::vector<HeldEvent> m_heldReleases;
};
