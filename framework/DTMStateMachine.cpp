/*
 * Decides which calls between a frame and a DTM fit the current state and which state may follow
 * which. Constant tables hold the rules: one row per state with its successors, and one row per
 * call with its name and allowed states. Rows are found by using the enumerator as index, and
 * static assertions keep tables and enumerations in step. CDTMStateMachine guards the current
 * state with a lock, checks changes against the table and tells its tracker about them. Calls from
 * the frame are checked against that stored state, while for calls to the frame the caller
 * supplies state and version.
 */
#include "framework/DTMStateMachine.h"

#include "platform/text/Format.h"
#include "runtime/BaseException.h"

#include <algorithm>
#include <array>

namespace {

using enum DtmState;

/// Holds a set of states.
class States
{
public:
    // The conversion is implicit on purpose, so a table row can name a single state. Each state
    // takes the bit of its enumerator: Running is in row 4 of the state table, so its set is 1 <<
    // 4, or 16.
    constexpr States(DtmState state) : m_bits(1u << static_cast<std::uint32_t>(state)) {}
    constexpr States operator|(States other) const { return States(m_bits | other.m_bits); }
    constexpr bool Contains(DtmState state) const { return (m_bits & States(state).m_bits) != 0; }

private:
    // Building a set from raw bits is private and explicit, so a plain number cannot slip into a
    // table as a set.
    constexpr explicit States(std::uint32_t bits) : m_bits(bits) {}
    std::uint32_t m_bits;
};

// Two enumerators have no operator of their own, so this starts a chain such as A | B | C; from
// the second step on, the member operator takes over.
constexpr States operator|(DtmState left, DtmState right)
{
    return States(left) | right;
}

// The four sets grow by one step each, so widening one widens those below it. GoingOffline shows
// the difference between the first two: a call marked connectable is still accepted there, one
// marked readyForDevice is not.
constexpr States readyForDevice = CommunicationSet | GoingOnline | Online;
constexpr States connectable = readyForDevice | GoingOffline;
constexpr States inUse = connectable | Configured;
constexpr States started = inUse | Running;

// The successors in next bind checked changes only. Staying in the same state needs no entry.
struct StateRow
{
    DtmState state;
    std::u16string_view name;
    States next;
};

// The order must be that of DtmState. The usual way to a connection is Running, Configured,
// CommunicationSet, GoingOnline, Online; CommunicationSet has no direct step to Online. Zombie
// leads back to the two created states, so an instance can be initialised again.
constexpr StateRow stateRows[] = {
    {Up, u"Up", NewCreated | ExistingCreated},
    {NewCreated, u"NewCreated", NewEnabled},
    {NewEnabled, u"NewEnabled", Running | Zombie},
    {ExistingCreated, u"ExistingCreated", Running},
    {Running, u"Running", Configured},
    {Configured, u"Configured", CommunicationSet | Destroyed | Zombie},
    {GoingOffline, u"GoingOffline", Online | CommunicationSet},
    {Online, u"Online", GoingOffline | CommunicationSet},
    {GoingOnline, u"GoingOnline", Online | CommunicationSet},
    {Destroyed, u"Destroyed", Zombie},
    {CommunicationSet, u"CommunicationSet", Configured | GoingOnline},
    {Zombie, u"Zombie", NewCreated | ExistingCreated},
};

// The call type is a parameter so that calls in both directions share the layout and the lookup.
template <typename Call>
struct CallRow
{
    Call call;
    std::u16string_view name;
    States allowed;
};

// The rows must follow the order of FdtCall, so a new call goes to the same position in both. A
// state missing from a row means refusal: ReleaseCommunication is allowed in CommunicationSet
// alone, so an online DTM has to go offline first.
constexpr CallRow<FdtCall> fdtCallRows[] = {
    {FdtCall::PersistInitNew, u"IPersistXXX::InitNew", Up | Zombie},
    {FdtCall::PersistLoad, u"IPersistXXX::Load", Up | Zombie},
    {FdtCall::PersistSave, u"IPersistXXX::Save", inUse},
    {FdtCall::Environment, u"IDtm::Environment", NewCreated | ExistingCreated},
    {FdtCall::InitNew, u"IDtm::InitNew", NewEnabled},
    {FdtCall::Config, u"IDtm::Config", Running},
    {FdtCall::SetCommunication, u"IDtm::SetCommunication", Configured},
    {FdtCall::ReleaseCommunication, u"IDtm::ReleaseCommunication", CommunicationSet},
    {FdtCall::PrepareToDelete, u"IDtm::PreparedToDelete", Configured},
    {FdtCall::PrepareToRelease, u"IDtm::PrepareToRelease", NewEnabled | Configured | Destroyed},
    {FdtCall::SetLanguage, u"IDtm::SetLanguage", NewEnabled | Running | Configured | CommunicationSet},
    {FdtCall::InvokeFunctionRequest, u"IDtm::InvokeFunctionRequest", inUse},
    {FdtCall::PrepareToReleaseCommunication, u"IDtm::PrepareToReleaseCommunication", connectable},
    {FdtCall::PrivateDialogEnabled, u"IDtm::PrivateDialogEnabled", inUse},
    {FdtCall::GetFunctions, u"IDtm::GetFunctions", started},
    {FdtCall::ActiveXInformation, u"IDtmActiveXInformation", started},
    {FdtCall::Application, u"IDtmApplication", inUse},
    {FdtCall::Channel, u"IDtmChannel", started},
    {FdtCall::Documentation, u"IDtmDocumentation", inUse},
    {FdtCall::Diagnosis, u"IDtmDiagnosis", inUse},
    {FdtCall::Information, u"IDtmInformation", started | NewEnabled},
    {FdtCall::ImportExport, u"IDtmImportExport", Configured},
    {FdtCall::OnlineDiagnosis, u"IDtmOnlineDiagnosis", readyForDevice},
    // A transfer may wait until the connection to a former address is closed.
    {FdtCall::OnlineParameter, u"IDtmOnlineParameter", connectable},
    {FdtCall::Parameter, u"IDtmParameter", inUse},
    {FdtCall::CommunicationEvents, u"IFdtCommunicationEvents", connectable},
    {FdtCall::Events, u"IFdtEvents", started},
    {FdtCall::FdtChannel, u"IFdtChannel", started},
    {FdtCall::FdtChannelActiveXInformation, u"IFdtChannelActiveXInformation", started},
    {FdtCall::OnAddChild, u"IFdtChannelSubTopology::OnAddChild", started},
    {FdtCall::OnRemoveChild, u"IFdtChannelSubTopology::OnRemoveChild", started},
    {FdtCall::SubTopologyScanRequest, u"IFdtChannelSubTopology::ScanRequest", readyForDevice},
    {FdtCall::ValidateAddChild, u"IFdtChannelSubTopology::ValidateAddChild", started},
    {FdtCall::ValidateRemoveChild, u"IFdtChannelSubTopology::ValidateRemoveChild", started},
    {FdtCall::Abort, u"IFdtCommunication::Abort", connectable},
    {FdtCall::ConnectRequest, u"IFdtCommunication::ConnectRequest", connectable},
    {FdtCall::DisconnectRequest, u"IFdtCommunication::DisconnectRequest", connectable},
    {FdtCall::TransactionRequest, u"IFdtCommunication::TransactionRequest", connectable},
    {FdtCall::GetSupportedProtocols, u"IFdtCommunication::GetSupportedProtocols", inUse},
    {FdtCall::SequenceBegin, u"IFdtCommunication::SequenceBegin", connectable},
    {FdtCall::SequenceStart, u"IFdtCommunication::SequenceStart", connectable},
    {FdtCall::SequenceEnd, u"IFdtCommunication::SequenceEnd", connectable},
    {FdtCall::FunctionBlockData, u"IFdtFunctionBlockData", inUse},
    {FdtCall::Environment2, u"IDtm2::Environment2", NewCreated | ExistingCreated},
    {FdtCall::SetSystemGuiLabel, u"IDtm2::SetSystemGuiLabel", started | NewEnabled},
    {FdtCall::Information2, u"IDtmInformation2", started | NewEnabled},
    {FdtCall::HardwareIdentification, u"IDtmHardwareIdentification", connectable},
    {FdtCall::CommunicationEvents2, u"IFdtCommunicationEvents2", connectable},
    {FdtCall::SetChildrenAddresses, u"IFdtChannelSubTopology2::SetChildrenAddresses", started},
    {FdtCall::ChannelScanRequest, u"IFdtChannelScan::ScanRequest", readyForDevice},
    {FdtCall::ChannelScanCancelAction, u"IFdtChannelScan::CancelAction", readyForDevice},
    {FdtCall::InstanceGetItemList, u"IDtmSingleInstanceDataAccess::GetItemList", inUse},
    {FdtCall::InstanceRead, u"IDtmSingleInstanceDataAccess::Read", inUse},
    {FdtCall::InstanceWrite, u"IDtmSingleInstanceDataAccess::Write", inUse},
    {FdtCall::DeviceCancelRequest, u"IDtmSingleDeviceDataAccess::CancelRequest", connectable},
    {FdtCall::DeviceItemListRequest, u"IDtmSingleDeviceDataAccess::ItemListRequest", inUse},
    {FdtCall::DeviceReadRequest, u"IDtmSingleDeviceDataAccess::ReadRequest", readyForDevice},
    {FdtCall::DeviceWriteRequest, u"IDtmSingleDeviceDataAccess::WriteRequest", readyForDevice},
};

/// Lists the states in which a frame of version 1.2.1 accepts each call. A frame of version 1.2 accepts every call at
/// any time.
constexpr CallRow<FrameCall> frameCallRows[] = {
    {FrameCall::GetXMLSchemaPath, u"IFdtContainer::GetXMLSchemaPath", started | NewEnabled | ExistingCreated},
    {FrameCall::LockDataSet, u"IFdtContainer::LockDataSet", started},
    {FrameCall::SaveRequest, u"IFdtContainer::SaveRequest", started},
    {FrameCall::UnlockDataSet, u"IFdtContainer::UnlockDataSet", started},
    {FrameCall::OnApplicationClosed, u"IDtmEvents::OnApplicationClosed", started},
    {FrameCall::OnDownloadFinished, u"IDtmEvents::OnDownloadFinished", Online},
    {FrameCall::OnErrorMessage, u"IDtmEvents::OnErrorMessage", started | NewEnabled | ExistingCreated},
    {FrameCall::OnFunctionChanged, u"IDtmEvents::OnFunctionChanged", started},
    {FrameCall::OnChannelFunctionChanged, u"IDtmEvents::OnChannelFunctionChanged", started},
    {FrameCall::OnInvokedFunctionFinished, u"IDtmEvents::OnInvokedFunctionFinished", started},
    {FrameCall::OnNavigation, u"IDtmEvents::OnNavigation", inUse},
    {FrameCall::OnOnlineStateChanged, u"IDtmEvents::OnOnlineStateChanged", connectable},
    {FrameCall::OnParameterChanged, u"IDtmEvents::OnParameterChanged", started},
    {FrameCall::OnPreparedToRelease, u"IDtmEvents::OnPreparedToRelease", Zombie},
    {FrameCall::OnPreparedToReleaseCommunication, u"IDtmEvents::OnPreparedToReleaseCommunication", connectable},
    {FrameCall::OnPrint, u"IDtmEvents::OnPrint", started},
    {FrameCall::OnProgress, u"IDtmEvents::OnProgress", inUse},
    {FrameCall::OnScanResponse, u"IDtmEvents::OnScanResponse", Online},
    {FrameCall::OnUploadFinished, u"IDtmEvents::OnUploadFinished", Online},
    {FrameCall::AuditTrailEvents, u"IDtmAuditTrailEvents", inUse},
    {FrameCall::ActiveX, u"IFdtActiveX", started},
    {FrameCall::ActiveX2, u"IFdtActiveX2", started},
    {FrameCall::BulkData, u"IFdtBulkData", started | NewEnabled},
    {FrameCall::Dialog, u"IFdtDialog", started},
    {FrameCall::Topology, u"IFdtTopology", inUse},
    {FrameCall::OnItemListResponse, u"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", inUse},
    {FrameCall::OnDeviceItemListChanged, u"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", inUse},
    {FrameCall::OnReadResponse, u"IDtmSingleDeviceDataAccessEvents::OnReadResponse", readyForDevice},
    {FrameCall::OnWriteResponse, u"IDtmSingleDeviceDataAccessEvents::OnWriteResponse", readyForDevice},
    {FrameCall::SingleInstanceDataAccessEvents, u"IDtmSingleInstanceDataAccessEvents", inUse},
};

// Uses the key as an index instead of searching, which is right only while the rows are in
// enumerator order. A key beyond the table gives null, and so does a negative one, because the
// cast turns it into a huge index.
template <typename Row, std::size_t Size, typename Key>
constexpr const Row* FindRow(const Row (&rows)[Size], Key key)
{
    const auto index = static_cast<std::size_t>(key);
    return index < Size ? &rows[index] : nullptr;
}

// Looks each row up by its own key and expects to get that very row back. If two rows were
// swapped, each lookup would land on the other one and the result would be false.
template <typename Row, std::size_t Size, typename Key>
constexpr bool AreInOrder(const Row (&rows)[Size], Key Row::*key)
{
    return std::ranges::all_of(rows, [&](const Row& row) { return FindRow(rows, row.*key) == &row; });
}
// A misplaced row stops the build here. Enumerators added at the end without a row are not
// noticed; their lookup gives null at run time.
static_assert(AreInOrder(stateRows, &StateRow::state));
static_assert(AreInOrder(fdtCallRows, &CallRow<FdtCall>::call));
static_assert(AreInOrder(frameCallRows, &CallRow<FrameCall>::call));

} // namespace

// The fallback keeps this usable in log and error texts for values outside the table.
std::u16string_view StateName(DtmState state)
{
    const auto* row = FindRow(stateRows, state);
    return row ? row->name : u"?Unknown State?";
}

std::u16string_view ConditionName(FdtCall call)
{
    const auto* row = FindRow(fdtCallRows, call);
    return row ? row->name : u"? Unknown Condition ?";
}

std::u16string_view ConditionName(FrameCall call)
{
    const auto* row = FindRow(frameCallRows, call);
    return row ? row->name : u"? Unknown Condition ?";
}

// Version 1.2 is allowed before the row matters, even for a call that has no row. For other
// versions a call without a row is refused. OnUploadFinished in the state Configured is thus
// allowed for version 1.2 and refused for a newer one.
bool IsConditionAllowed(FrameCall call, DtmState state, Fdt::Version version)
{
    const auto* row = FindRow(frameCallRows, call);
    return version == Fdt::Version::V1_2 || (row && row->allowed.Contains(state));
}

// Returns a copy taken under the lock. Another thread may change the state right afterwards.
DtmState CDTMStateMachine::GetState() const
{
    const std::lock_guard lock(m_lock);
    return m_state;
}

// Changes the state and reports the change. A checked change that the table does not list throws
// and leaves the state as it was: from Running to Online the exception text is "Running ->
// Online". Other kinds of change skip the table.
void CDTMStateMachine::SetState(DtmState state, const Text& note, StateChange change)
{
    std::unique_lock lock(m_lock);
    const DtmState previous = m_state;
    // Setting the current state again is accepted without a check and without a notification.
    if (state == previous)
        return;
    // Comparison and assignment happen under one lock, so no other thread can change the state
    // between the check and the change.
    if (change == StateChange::Checked && !FindRow(stateRows, previous)->next.Contains(state)) {
        throw CBaseException(SourceLocation(u"CDTMBase::SetState"), ErrorCode::InvalidStateTransition,
                             Format(u"%s -> %s", StateName(previous), StateName(state)));
    }
    m_state = state;
    // The tracker is called without the lock, so it can call GetState or SetState without blocking
    // on this thread. When threads change the state at once, their notifications may therefore
    // arrive in another order than the changes.
    lock.unlock();
    m_tracker.NotifyStateChanged(previous, state, note);
}

// The state is read once through GetState, which takes the lock. The answer describes that moment
// and does not keep the state from changing before the call is carried out. A call without a row
// is refused.
bool CDTMStateMachine::IsConditionAllowed(FdtCall call) const
{
    const auto* row = FindRow(fdtCallRows, call);
    return row && row->allowed.Contains(GetState());
}
