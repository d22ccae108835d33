/*
 * Builds the parts of one DTM instance, connects them and takes them apart again. The constructor
 * only wires references, Initialize completes what needs a finished, shared object, and Terminate
 * cuts the links to frame and concrete DTM while the parts themselves stay in place. A
 * process-wide count ties the shared schemas and texts to the last termination.
 */
#include "framework/DTMBaseImpl.h"

#include "framework/LogFailure.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

namespace {

std::atomic<int> instanceCount = 0;

} // namespace

// Some parts receive references to parts that are built later, such as m_uiManager to
// m_notification, so their constructors must not call through them.
CDTMBaseImpl::CDTMBaseImpl(IDTMBaseCallback& callback)
    : m_channels(MakeCom<CChannelDictionary>())
    , m_uiManager(m_notification)
    , m_persistenceAdapter(m_status, m_deviceType)
    , m_status(m_stateMachine, callback, m_uiManager, m_notification, m_persistenceAdapter)
    , m_containerServices(m_frame, m_status, m_channels)
    , m_persistenceManager(m_status, m_notification, m_containerServices, callback, m_persistenceAdapter)
    , m_functionManager(m_status, m_notification, m_uiManager, callback)
    , m_notification(m_frame, m_status, m_uiManager, m_persistenceManager, m_functionManager)
    , m_onlineStateObserver(m_status, m_frame, m_uiManager)
{
    ++instanceCount;
}

CDTMBaseImpl::~CDTMBaseImpl()
{
    GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), SourceLocation(), {});
}

void CDTMBaseImpl::Initialize(ComPtr<CChannelDictionary> ownChannels)
{
    if (ownChannels)
        m_channels = std::move(ownChannels);
    // This pointer addresses one member but shares ownership of the whole object, so the object
    // must already be held by a shared_ptr. That is why it cannot happen in the constructor.
    m_uiManager.Initialize(std::shared_ptr<IContainerServices>(shared_from_this(), &m_containerServices));

    using enum DtmState;
    for (const DtmState state : {Online, CommunicationSet, GoingOffline, GoingOnline, Configured})
        m_stateMachine.GetStateTracker().AddTriggerFromAnyState(state, m_onlineStateObserver);
}

void CDTMBaseImpl::Terminate()
{
    // The atomic exchange lets one caller pass, so instanceCount drops once per instance.
    if (m_isTerminated.exchange(true))
        return;

    const SourceLocation location(u"CDTMBaseImpl::Terminate");
    // Taken before Detach, because the warning below still needs it.
    const Text tag = m_status.GetTag();
    GetLogger().Log(LogLevel::LibraryTrace, tag, location, {});

    LogFailure(m_status, location, [&] { m_uiManager.Shutdown(); });
    m_persistenceManager.ReturnLock();
    m_stateMachine.GetStateTracker().ClearTriggers();
    m_frame.SetFdtContainer(nullptr);
    m_frame.SetFdtCommunication(nullptr);
    m_channels->RemoveAll();
    m_status.Detach();
    if (m_containerServices.GetBorrowedDTMCount() != 0) {
        GetLogger().Log(LogLevel::Warning, tag, location,
                        u"Imbalance between GetDTMForSystemTag and ReleaseDTMForSystemTag detected!");
    }

    // All instances of the process share the schemas and the texts.
    if (--instanceCount == 0) {
        // With two instances, the first termination leaves the count at 1 and keeps both caches;
        // the second clears them.
        GetXMLLoader().Reset();
        GetLanguageSupport().Clear();
    }
}
