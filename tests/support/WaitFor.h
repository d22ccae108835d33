#pragma once

#include "frame/ServeUntil.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QTimer>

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
