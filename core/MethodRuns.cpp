#include "core/MethodRuns.h"

#include "core/CustomViews.h"
#include "core/DeviceWorker.h"
#include "core/ProcedureCount.h"
#include "device_model/methods/IMethod.h"
#include "framework/LogFailure.h"

#include <atomic>

struct CMethodRuns::State
{
    CProcedureCount runs;
    std::atomic<int> cancelCount = 0;
    /// A method runs, and not a valve test or a read for a window.
    std::atomic<bool> hasBegun = false;
};

CMethodRuns::CRun::CRun(std::shared_ptr<State> state) : m_state(std::move(state)), m_cancelCount(m_state->cancelCount)
{
    m_state->runs.Add();
}

CMethodRuns::CRun::~CRun()
{
    if (m_hasBegun)
        m_state->hasBegun = false;
    m_state->runs.Remove();
}

bool CMethodRuns::CRun::Begin()
{
    m_state->hasBegun = m_hasBegun = true;
    return !IsCancelled();
}

bool CMethodRuns::CRun::IsCancelled() const
{
    return m_state->cancelCount != m_cancelCount;
}

namespace {

/// Returns false when the method was cancelled before it could begin.
bool RunMethod(CDeviceWorker& worker, std::int32_t methodId, const Text& controlKey, CMethodRuns::CRun& run)
{
    bool hasBegun = false;
    worker.GetDevice().GetModel().GetOperations().UseMethod(methodId, [&](IMethod& method) {
        hasBegun = run.Begin(); // A later cancel reaches the method itself.
        if (hasBegun)
            method.Execute(controlKey, nullptr);
    });
    return hasBegun;
}

} // namespace

CMethodRuns::CMethodRuns(CDeviceWorker& worker) : m_worker(worker), m_state(std::make_shared<State>()) {}

std::shared_ptr<CMethodRuns::CRun> CMethodRuns::Announce()
{
    return std::make_shared<CRun>(m_state);
}

bool CMethodRuns::Start(const Text& controlKey, const Text& methodName)
{
    const IMethod* const method = LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] {
        return m_worker.GetDevice().GetModel().GetOperations().GetMethodByName(methodName);
    });
    if (!method)
        return false;

    const std::shared_ptr<CRun> run = Announce();
    auto work = [&worker = m_worker, controlKey, methodId = method->GetId(), run,
                 exchangeCount = m_worker.GetDevice().GetExchangeCount()] {
        // Methods change the device, so it must be the right one.
        if (!worker.GetDevice().IsExpectedDevice(exchangeCount) || !RunMethod(worker, methodId, controlKey, *run))
            return false;
        QueueRefreshAfterReset(worker, methodId);
        return true;
    };
    auto request = std::make_unique<CommandRequest>(CommandRequest::Kind::DeviceMethod, Text(), std::move(work));
    request->onEnd = [&controls = m_worker.GetInstance().GetUIManager(), controlKey, run](bool hasRun) {
        // A method that has run has reported its own end. After a cancel, another window may be there by now.
        if (!hasRun && !run->IsCancelled())
            controls.NotifyControl(controlKey, UpdateCode::MethodFinished, {});
    };
    request->reportsRefusal = false; // The control would take it for the end of its next method.
    return m_worker.QueueRequest(std::move(request));
}

void CMethodRuns::Cancel()
{
    IOperations& operations = m_worker.GetDevice().GetModel().GetOperations();
    m_worker.RemoveRequests(CommandRequest::Kind::DeviceMethod); // This tells their ends.
    ++m_state->cancelCount;
    // Otherwise, a valve test runs, or a read for a window.
    if (m_state->hasBegun && operations.IsMethodRunning())
        operations.CancelMethod();
}

bool CMethodRuns::IsRunning() const
{
    // Graph pages and transfers also run methods, but don't announce them here.
    return m_state->runs.IsAnyLeft() || m_worker.GetDevice().GetModel().GetOperations().IsMethodRunning();
}
