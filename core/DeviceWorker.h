#pragma once

#include "core/CommandRequest.h"
#include "core/Device.h"
#include "device_model/IParameterObserver.h"
#include "framework/DTMBaseImpl.h"
#include "framework/StateObserver.h"
#include "runtime/WorkerQueue.h"

#include <atomic>
#include <memory>

/// Holds the device of an instance and the thread that works with it, one request after the other.
///
/// Threads that may outlive the instance share it.
class CDeviceWorker : public std::enable_shared_from_this<CDeviceWorker>,
                      private IStateObserver,
                      private IParameterObserver
{
public:
    explicit CDeviceWorker(std::shared_ptr<CDTMBaseImpl> instance);

    /// Returns whether any worker exists. One exists as long as a thread still uses it.
    static bool Exist() { return s_count > 0; }

    CDTMBaseImpl& GetInstance() { return *m_instance; }
    CDevice& GetDevice() { return m_device; }
    /// Starts to follow the device's tag and the instance's states. The device must have its model.
    void Observe();

    /// Does nothing while the thread runs. Throws a `CBaseException` while it shuts down, and when the device has no
    /// model yet.
    void Start();

    enum class Place
    {
        First,
        Last,
    };
    /// Returns whether the request was accepted. If not, it has already ended.
    bool QueueRequest(std::unique_ptr<CommandRequest> request, Place place = Place::Last);
    /// Does the work before all queued requests, and returns when it has ended, was refused or removed. The calling
    /// code must not be part of a request.
    void RunNext(std::function<void()> work);
    /// Removes the queued requests of this kind, either those of one owner or all. Returns whether there were any.
    bool RemoveRequests(CommandRequest::Kind kind, const Text* owner = nullptr);
    /// Returns the number of queued requests, without the running one.
    std::size_t GetRequestCount() const { return m_queue.GetCount(); }
    /// Returns whether the calling code is itself part of a request, so that it can't wait for another one.
    bool IsServingCaller() const { return m_queue.IsServingCaller(); }

    /// Returns whether a request is running or queued.
    bool IsWorking() { return !m_queue.IsIdle(); }
    /// Returns whether a device must still be restored. While a request is running, this may be out of date.
    bool MustRestore() const { return m_mustRestore; }

    /// Removes the queued requests, cancels a device method, and waits for a transfer to end. Throws a `CBaseException`
    /// when the calling code is itself part of a request.
    void Stop();
    /// Gives the instance the tag of its device. A tag that was only typed, or was refused, doesn't count.
    void FollowDeviceTag();
    /// Until the end of the scope, the instance keeps its tag, whatever the device tells.
    class CKeptTag
    {
    public:
        explicit CKeptTag(CDeviceWorker& worker) : m_worker(worker) { m_worker.m_isTagKept = true; }
        ~CKeptTag() { m_worker.m_isTagKept = false; }
        CKeptTag(const CKeptTag&) = delete;
        CKeptTag& operator=(const CKeptTag&) = delete;

    private:
        CDeviceWorker& m_worker;
    };
    /// Gives the instance the tag that a transfer has read or written, and publishes it.
    void FollowTransferredTag();

    /// Stops and disconnects on a thread of its own, and then tells the frame that it may take its channel back.
    void StartShutdown();

private:
    /// Returns whether the instance has got another tag.
    bool TakeTag(DataSetId dataSet);
    void FollowTag(DataSetId dataSet);
    void PublishDataSet();
    bool CheckWhetherToRestore() { return m_mustRestore = m_device.MustRestore(); }
    void Shutdown();

    void OnStateChanged(DtmState from, DtmState to, const Text& note) override;
    void OnParameterEdited(std::int32_t, DataSetId) override {}
    void OnParameterValueSet(std::int32_t parameterId, DataSetId dataSet) override;

    static inline std::atomic<int> s_count = 0;
    struct Count
    {
        Count() { ++s_count; }
        ~Count() { --s_count; }
    };
    const Count m_count; // This is destroyed last.

    const std::shared_ptr<CDTMBaseImpl> m_instance;
    CDevice m_device;
    std::atomic<bool> m_isShuttingDown = false;
    std::atomic<bool> m_mustRestore = false;
    std::atomic<bool> m_isTagKept = false;
    // The queue's thread uses all members above, so it must end first.
    Threading::CWorkerQueue<CommandRequest> m_queue;
};
