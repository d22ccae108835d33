#include "core/Transfers.h"

#include "core/DeviceWorker.h"
#include "framework/DataSetLock.h"
#include "framework/LogFailure.h"
#include "runtime/LanguageSupport.h"

#include <map>
#include <mutex>
#include <optional>

struct CTransfers::Direction
{
    ITransferService& (IDeviceModel::*service)();
    UpdateCode started;
    UpdateCode finished;
    std::u16string_view failedWord;
    TextKey progress;
    TextKey failed;
    TextKey notLocked;
    void (IDTMNotification::*signalFinished)(const Text& invokeId, bool success);
    /// Tells whether the online data set is updated before the user interfaces are told of the end.
    bool isStoredFirst;
    /// Tells whether the last progress of a cancelled transfer has a title.
    bool isCancelTitled;
};

const CTransfers::Direction CTransfers::Upload = {
    .service = &IDeviceModel::GetUploadService,
    .started = UpdateCode::UploadStarted,
    .finished = UpdateCode::UploadFinished,
    .failedWord = u"Failed",
    .progress = TextKey{u"UPLOAD_SERVICE_PROGRESS"},
    .failed = TextKey{u"UPLOAD_SERVICE_FAILED"},
    .notLocked = TextKey{u"LOCKING_DATASET_FAILED_UPLOAD_PARAMETERS_NOT_PERFORMED"},
    .signalFinished = &IDTMNotification::SignalUploadFinished,
    .isStoredFirst = false,
    .isCancelTitled = true,
};

const CTransfers::Direction CTransfers::Download = {
    .service = &IDeviceModel::GetDownloadService,
    .started = UpdateCode::DownloadStarted,
    .finished = UpdateCode::DownloadFinished,
    .failedWord = u"Error",
    .progress = TextKey{u"DOWNLOAD_SERVICE_PROGRESS"},
    .failed = TextKey{u"DOWNLOAD_SERVICE_FAILED"},
    .notLocked = TextKey{u"LOCKING_DATASET_FAILED_DOWNLOAD_PARAMETERS_NOT_PERFORMED"},
    .signalFinished = &IDTMNotification::SignalDownloadFinished,
    .isStoredFirst = true,
    .isCancelTitled = false,
};

/// Holds the transfers whose end hasn't been reported yet.
class CTransfers::Accepted
{
public:
    struct Transfer
    {
        const Direction* direction;
        bool isCanceled = false;
    };

    /// Returns false when the invoke id already has a transfer.
    bool Add(const Text& invokeId, const Direction& direction)
    {
        const std::lock_guard lock(m_lock);
        return m_transfers.emplace(invokeId, Transfer{&direction}).second;
    }
    /// Returns null when the invoke id has no transfer.
    const Direction* Cancel(const Text& invokeId)
    {
        const std::lock_guard lock(m_lock);
        const auto found = m_transfers.find(invokeId);
        if (found == m_transfers.end())
            return nullptr;
        found->second.isCanceled = true;
        return found->second.direction;
    }
    bool IsCanceled(const Text& invokeId)
    {
        const std::lock_guard lock(m_lock);
        const auto found = m_transfers.find(invokeId);
        return found != m_transfers.end() && found->second.isCanceled;
    }
    bool IsEmpty()
    {
        const std::lock_guard lock(m_lock);
        return m_transfers.empty();
    }
    /// Removes the transfer and returns it to the caller, who must report its end.
    std::optional<Transfer> Remove(const Text& invokeId)
    {
        const std::lock_guard lock(m_lock);
        const auto removed = m_transfers.extract(invokeId);
        return removed ? std::optional(removed.mapped()) : std::nullopt;
    }

private:
    std::mutex m_lock;
    std::map<Text, Transfer> m_transfers;
};

namespace {

void StoreOnline(CDeviceWorker& worker, const CTransfers::Direction& direction)
{
    LogFailure(worker.GetInstance().GetStatus(), SourceLocation(u"CTransfers::StoreOnline"), [&] {
        CDevice& device = worker.GetDevice();
        device.StoreTransferredValues((device.GetModel().*direction.service)());
    });
}

/// The frame gets no finished event for a transfer that it has cancelled itself.
void ReportEnd(CDeviceWorker& worker, const CTransfers::Direction& direction, const Text& invokeId,
               TransferResult result)
{
    IDTMNotification& frame = worker.GetInstance().GetNotification();
    IControlNotifier& controls = worker.GetInstance().GetUIManager();
    const Text progress = GetLanguageText(direction.progress);
    switch (result) {
    case TransferResult::Canceled:
        frame.SignalProgress(direction.isCancelTitled ? progress : Text(), 100, false);
        controls.NotifyAllControls(direction.finished, u"Canceled");
        return;
    case TransferResult::Failed:
        controls.NotifyAllControls(direction.finished, direction.failedWord);
        break;
    case TransferResult::Completed:
        if (direction.isStoredFirst)
            StoreOnline(worker, direction);
        controls.NotifyAllControls(direction.finished, u"Success");
        if (!direction.isStoredFirst)
            StoreOnline(worker, direction);
        break;
    }
    frame.SignalProgress(progress, 100, false);
    (frame.*direction.signalFinished)(invokeId, result == TransferResult::Completed);
}

} // namespace

CTransfers::CTransfers(CDeviceWorker& worker) : m_worker(worker), m_accepted(std::make_shared<Accepted>()) {}

bool CTransfers::Request(const Direction& direction, const Text& invokeId)
{
    CDTMBaseImpl& instance = m_worker.GetInstance();
    const bool isReady = LogFailure(instance.GetStatus(), SourceLocation(), [&] {
        instance.GetStatus().VerifyCondition(FdtCall::OnlineParameter);
        m_worker.Start();
        return true;
    });
    if (!isReady) {
        instance.GetNotification().SignalError(GetLanguageText(TextKey{u"CANNOT_CONNECT_TO_DEVICE"}));
        return false;
    }
    if (!(m_worker.GetDevice().GetModel().*direction.service)().PrepareTransfer() ||
        !m_accepted->Add(invokeId, direction))
        return false;
    instance.GetUIManager().NotifyAllControls(direction.started, {});

    auto request = std::make_unique<CommandRequest>(CommandRequest::Kind::Transfer, invokeId,
                                                    [&worker = m_worker, &direction, invokeId, accepted = m_accepted] {
                                                        Perform(worker, direction, invokeId, *accepted);
                                                    });
    request->onEnd = [&worker = m_worker, &direction, invokeId, accepted = m_accepted](bool isServed) {
        const auto transfer = accepted->Remove(invokeId);
        if (!transfer)
            return;
        if (!isServed && !transfer->isCanceled) // otherwise, the user knows the reason
            worker.GetInstance().GetNotification().SignalError(GetLanguageText(direction.failed));
        ReportEnd(worker, direction, invokeId,
                  transfer->isCanceled ? TransferResult::Canceled : TransferResult::Failed);
    };
    m_worker.QueueRequest(std::move(request), CDeviceWorker::Place::First);
    return true;
}

void CTransfers::Perform(CDeviceWorker& worker, const Direction& direction, const Text& invokeId, Accepted& accepted)
{
    // The report of the end publishes the changes, so it needs the lock, too.
    const CDataSetLock lock(worker.GetInstance().GetPersistenceManager());
    if (!lock) {
        worker.GetInstance().GetNotification().SignalError(GetLanguageText(direction.notLocked));
        return;
    }
    ITransferService& service = (worker.GetDevice().GetModel().*direction.service)();
    // A cancel that is still set was meant for an earlier transfer.
    service.ForgetCancel();
    if (accepted.IsCanceled(invokeId))
        return;
    // The instance's tag changes together with the data set. A download also reads the tag that it replaces.
    const CDeviceWorker::CKeptTag keptTag(worker);
    const bool isDownload = &direction == &Download;
    if (isDownload)
        worker.GetDevice().StoreGivenTag();
    const TransferResult result = service.PerformTransfer();
    if (result == TransferResult::Completed && !isDownload)
        worker.GetDevice().NoteUploadedTag();
    // A tag that is too long for the device was never written, so the instance keeps it.
    if (result == TransferResult::Completed && !(isDownload && !worker.GetDevice().EncodeTag()))
        worker.FollowTransferredTag();
    accepted.Remove(invokeId); // Whoever cancels it now is too late.
    if (result == TransferResult::Completed) {
        worker.GetDevice().ForgetFailedCheck();
        worker.GetDevice().IsExpectedDevice(); // This forgets the online values of a former device.
    } else if (isDownload) {
        worker.GetDevice().ForgetExchangedDevice();
        worker.GetDevice().ForgetTransferredValues(service);
    }
    ReportEnd(worker, direction, invokeId, result);
}

bool CTransfers::AreAccepted() const
{
    return !m_accepted->IsEmpty();
}

void CTransfers::Cancel(const Text& invokeId)
{
    const Direction* direction = m_accepted->Cancel(invokeId);
    if (!direction || m_worker.RemoveRequests(CommandRequest::Kind::Transfer, &invokeId))
        return;
    (m_worker.GetDevice().GetModel().*direction->service)().Cancel();
    m_worker.GetInstance().GetUIManager().NotifyAllControls(direction->finished, u"Canceled");
}
