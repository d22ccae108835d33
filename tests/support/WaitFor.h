#pragma once

#include "frame/ServeUntil.h"

#include <QAbstractEventDispatcher>
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QTest>
#include <QTimer>
#include <filesystem>
#include <fstream>
#include <string>
#include <unistd.h>

/// Handles events until the condition holds, as an idle frame does. Returns false when that takes longer than
/// `LongestWait`. Unlike `QTest::qWaitFor`, it doesn't sleep: the device couldn't answer meanwhile.
template <typename Condition>
bool WaitFor(const Condition& condition)
{
    QTimer look;
    look.start(10);
    const QDeadlineTimer end(LongestWait);
    while (!condition()) {
        if (end.hasExpired())
            return false;
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    return true;
}

/// Returns whether all other threads of the program wait for something.
inline bool DoOtherThreadsWait()
{
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        if (thread.path().filename() == std::to_string(gettid()))
            continue;
        std::string status; // It begins with the number, the name in parentheses and the state.
        std::getline(std::ifstream(thread.path() / "stat"), status);
        if (!status.empty() && status.at(status.rfind(')') + 2) != 'S')
            return false;
    }
    return true;
}

/// Handles all that happens within a moment, and what follows from it. That takes longer on a busy machine.
inline void Settle()
{
    QTest::qWait(150);
    WaitFor([] {
        return DoOtherThreadsWait() && !QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents);
    });
}
