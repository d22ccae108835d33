#include "ui/common/shell/Dispatcher.h"

#include "runtime/BaseException.h"

#include <QCoreApplication>
#include <utility>

namespace {

/// Runs the function in the next turn of the event loop.
void InNextTurn(std::function<void()> function)
{
    QMetaObject::invokeMethod(QCoreApplication::instance(), std::move(function), Qt::QueuedConnection);
}

} // namespace

bool Dispatcher::Handle(const std::function<bool()>& event)
{
    bool isHandled = false;
    Run([&] { isHandled = event(); });
    return isHandled;
}

void Dispatcher::Post(std::function<void()> task)
{
    if (m_isClosed)
        return;
    m_tasks.push_back(std::move(task));
    Schedule();
}

void Dispatcher::Close()
{
    m_isClosed = true;
    m_tasks.clear();
}

void Dispatcher::Run(const std::function<void()>& function)
{
    ComPtr<IUnknown> control(&m_control);
    ++m_depth;
    try {
        function();
    } catch (...) {
        // An exception that reaches Qt's event loop would end the program.
        LogCurrentException(u"");
    }
    if (--m_depth > 0)
        return;
    Schedule();
    // The field that raised the event may still be on the stack, so keep the control until the next turn.
    InNextTurn([control = std::move(control)] {});
}

void Dispatcher::Schedule()
{
    if (m_tasks.empty() || m_isScheduled || IsHandling())
        return;
    m_isScheduled = true;
    InNextTurn([this, control = ComPtr<IUnknown>(&m_control)] { RunNextTask(); });
}

void Dispatcher::RunNextTask()
{
    m_isScheduled = false;
    // The next turn is scheduled when the running event or task ends.
    if (m_tasks.empty() || IsHandling())
        return;
    const std::function<void()> task = std::move(m_tasks.front());
    m_tasks.pop_front();
    Run(task);
}
