/*
 * Runs the requests for a device one after the other on the queue's thread, and lets the
 * instance's name follow the device's tag. `Start` hands the queue what to do for a request,
 * during a pause and at the end, and `Stop` drops what is waiting and urges the running request to
 * finish. A shutdown does this on a thread of its own, closes the connection and then signals the
 * frame. A new tag comes in through the observer or after a transfer, renames the instance in
 * `TakeTag`, and is then published. `m_isShuttingDown` keeps new requests out while this goes on.
 */
#include "core/DeviceWorker.h"

#include "device_model/PrimitiveParameter.h"
#include "framework/DataSetLock.h"
#include "framework/LogFailure.h"
#include "platform/text/Characters.h"
#include "platform/threads/Event.h"
#include "platform/threads/Wait.h"
#include "positioner/ParameterIds.h"
#include "runtime/LanguageSupport.h"
#include "runtime/ProgressTicker.h"

#include <algorithm>

using namespace std::chrono_literals;

CDeviceWorker::CDeviceWorker(std::shared_ptr<CDTMBaseImpl> instance)
    : m_instance(std::move(instance)), m_device(*m_instance)
{
}

void CDeviceWorker::Observe()
{
    for (const DataSetId id : {DataSetId::Online, DataSetId::Offline})
        m_device.GetDataSet(id).GetPrimitiveParameter(ParameterIds::tag).AddValueObserver(*this);

    using enum DtmState;
    // `OnStateChanged` tells these triggers apart by the states alone, so a new one here needs a
    // look at its branches.
    CStateTracker& tracker = m_instance->GetStateMachine().GetStateTracker();
    tracker.AddTrigger(CommunicationSet, Configured, *this);
    tracker.AddTrigger(Configured, CommunicationSet, *this);
    tracker.AddTrigger(Online, CommunicationSet, *this);
    tracker.AddTriggerFromAnyState(ExistingCreated, *this);
}

void CDeviceWorker::Start()
{
    if (m_isShuttingDown)
        throw CBaseException(ErrorCode::DtmIsBusy);
    m_device.GetDocumentationService().AllowReading(true); // This throws without a model, which all requests need.
    m_queue.Start(
        [this](CommandRequest& request) {
            // This comes before the work, so that a request already runs at the address that the
            // instance has now.
            m_device.LeaveFormerAddress();
            request.isDone = request.serve();
            // `MustRestore` only returns a copy for other threads. Each callback refreshes it at
            // its end, as the work may have left a state that must end, or ended one.
            CheckWhetherToRestore();
        },
        {
            .pause = 5s,
            .isNeeded = [this] { return CheckWhetherToRestore(); },
            .run =
                [this] {
                    m_device.ContinueRestoring();
                    CheckWhetherToRestore();
                },
        },
        [this] {
            m_device.PrepareToLeave();
            CheckWhetherToRestore();
        });
}

bool CDeviceWorker::QueueRequest(std::unique_ptr<CommandRequest> request, Place place)
{
    // During a shutdown, the request isn't moved at all. A queue that refuses it must leave the
    // pointer alone, too, because the next lines still use it.
    const bool isAccepted = !m_isShuttingDown && (place == Place::First ? m_queue.PushFront(std::move(request))
                                                                        : m_queue.Push(std::move(request)));
    if (!isAccepted && !request->reportsRefusal)
        request->onEnd = nullptr;
    return isAccepted;
}

void CDeviceWorker::RunNext(std::function<void()> work)
{
    // The request shares the event, as it may still be signalling it when the wait ends.
    const auto hasEnded = std::make_shared<Threading::CEvent>(Threading::CEvent::Mode::ManualReset);
    auto request = std::make_unique<CommandRequest>(std::move(work));
    // The event is set whatever result `onEnd` gets, so the caller doesn't learn here whether the
    // work was done.
    request->onEnd = [hasEnded](bool) { hasEnded->Set(); };
    QueueRequest(std::move(request), Place::First);
    WaitForHandlePumping(*hasEnded);
}

bool CDeviceWorker::RemoveRequests(CommandRequest::Kind kind, const Text* owner)
{
    return m_queue.RemoveIf([&](const CommandRequest& request) {
        return request.kind == kind && (!owner || request.owner == *owner);
    }) > 0;
}

void CDeviceWorker::Stop()
{
    using Queue = Threading::CWorkerQueue<CommandRequest>;
    // Without a model there is nothing to forbid, and no thread to stop either, because `Start`
    // throws before it reaches the queue.
    if (m_device.HasModel())
        m_device.GetDocumentationService().AllowReading(false);
    // One round may not be enough: the request can begin another wait after the last one was
    // cancelled. So everything is cancelled again after each 200 ms in which the thread hasn't
    // ended.
    while (!m_queue.Stop(Queue::Pending::Remove, 200ms)) {
        m_device.CancelReading();
        // Nobody can answer the pages of a running method any more.
        m_device.GetModel().GetOperations().CloseMethod();
        m_device.AbortWhenSilent();
    }
}

void CDeviceWorker::StartShutdown()
{
    // A shutdown that is already running tells the frame when it ends.
    if (m_isShuttingDown.exchange(true))
        return;
    // It may take a while until the thread runs.
    m_device.GetDocumentationService().AllowReading(false);
    // The thread shares the worker through `self`, so the worker lives until `Shutdown` has
    // returned, even if the frame releases the instance earlier.
    if (!Threading::CThreadRunner::Start([self = shared_from_this()] { self->Shutdown(); }).IsValid()) {
        m_device.GetDocumentationService().AllowReading(true);
        // Only `Shutdown` would reset the flag otherwise, and it doesn't run now. `Start` would go
        // on throwing and `QueueRequest` refusing.
        m_isShuttingDown = false;
        throw CBaseException(ErrorCode::ThreadNotCreated);
    }
}

/// The frame must be told even if something fails. It may then release the instance.
void CDeviceWorker::Shutdown()
{
    const IDTMStatus& status = m_instance->GetStatus();
    const SourceLocation location(u"CDeviceWorker::Shutdown");
    {
        // The block destroys the ticker before the frame is told, so no progress is shown for an
        // instance that may be released.
        CProgressTicker ticker;
        LogFailure(status, location, [&] {
            ticker.Initialize(m_instance->GetNotification(), {}, true);
            ticker.RunProgress(500ms, 10, GetLanguageText(TextKey{u"DTMCOREIMPL_SHUTDOWN_THREAD"}));
        });
        // Each step has its own `LogFailure`, so the connection is closed even if stopping fails.
        // The requests must end first, as they use that connection.
        LogFailure(status, location, [&] { Stop(); });
        LogFailure(status, location, [&] { m_device.CloseConnection(); });
        LogFailure(status, location, [&] { m_device.TerminateCommunication(); });
    }
    // The flag must fall before the signal. The frame may start the worker again at once, and
    // `Start` throws while it is set.
    m_isShuttingDown = false;
    m_instance->GetNotification().SignalPreparedToReleaseCommunication();
}

void CDeviceWorker::PublishDataSet()
{
    CPersistenceManager& persistence = m_instance->GetPersistenceManager();
    if (const CDataSetLock lock(persistence); lock)
        persistence.Publish();
}

void CDeviceWorker::OnStateChanged(DtmState from, DtmState to, const Text&)
{
    // Leaving `Online` ends here, without the signal below. The other triggers go on to it.
    if (from == DtmState::Online)
        return m_device.ForgetDevice();
    if (to == DtmState::ExistingCreated)
        m_device.LinkSlaveAddressWithDeviceModel();
    m_instance->GetNotification().SignalFunctionChanged();
}

void CDeviceWorker::OnParameterValueSet(std::int32_t, DataSetId dataSet)
{
    if (!m_isTagKept)
        FollowTag(dataSet);
}

void CDeviceWorker::FollowDeviceTag()
{
    const CPrimitiveParameter& tag = m_device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(ParameterIds::tag);
    if (tag.IsKnown())
        FollowTag(DataSetId::Online);
}

void CDeviceWorker::FollowTransferredTag()
{
    // Publishes at once instead of queuing a request as `FollowTag` does. A failure is only
    // logged, so it doesn't reach the code that made the transfer.
    if (TakeTag(DataSetId::Offline))
        LogFailure(m_instance->GetStatus(), SourceLocation(), [this] { PublishDataSet(); });
}

void CDeviceWorker::FollowTag(DataSetId dataSet)
{
    if (TakeTag(dataSet))
        QueueRequest(std::make_unique<CommandRequest>([this] { PublishDataSet(); }));
}

bool CDeviceWorker::TakeTag(DataSetId dataSet)
{
    const Text tag =
        m_device.GetDataSet(dataSet).GetPrimitiveParameter(ParameterIds::tag).GetEngineeringValue(ImageView::Stored);
    // A new device has no tag that could replace the instance's.
    if (tag.IsEmpty())
        return false;
    const Text former = m_device.GetTag().GetValue();
    // The device has only capital letters.
    if (std::ranges::equal(tag.View(), former.View(), {}, {}, ToAsciiUpper))
        return false;
    m_device.Rename(tag);
    m_instance->GetNotification().SignalParameterChanged();
    return true;
}
