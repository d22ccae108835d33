#include "framework/DTMStateMachine.h"

#include "platform/text/Format.h"
#include "runtime/BaseException.h"

#include <algorithm>
#include <array>

namespace {

using enum DtmState;

/// A set of states.
class States
{
public:
    constexpr States(DtmState state) : m_bits(1u << static_cast<std::uint32_t>(state)) {}
    constexpr States operator|(States other) const { return States(m_bits | other.m_bits); }
    constexpr bool Contains(DtmState state) const { return (m_bits & States(state).m_bits) != 0; }

private:
    constexpr explicit States(std::uint32_t bits) : m_bits(bits) {}
    std::uint32_t m_bits;
};

constexpr States operator|(DtmState left, DtmState right)
{
    return States(left) | right;
}

constexpr States ReadyForDevice = CommunicationSet | GoingOnline | Online;
constexpr States Connectable = ReadyForDevice | GoingOffline;
constexpr States InUse = Connectable | Configured;
constexpr States Started = InUse | Running;

struct StateRow
{
    DtmState state;
    std::u16string_view name;
    States next;
};

constexpr StateRow StateRows[] = {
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

template <typename Call>
struct CallRow
{
    Call call;
    std::u16string_view name;
    States allowed;
};

constexpr CallRow<FdtCall> FdtCallRows[] = {
    {FdtCall::PersistInitNew, u"IPersistXXX::InitNew", Up | Zombie},
    {FdtCall::PersistLoad, u"IPersistXXX::Load", Up | Zombie},
    {FdtCall::PersistSave, u"IPersistXXX::Save", InUse},
    {FdtCall::Environment, u"IDtm::Environment", NewCreated | ExistingCreated},
    {FdtCall::InitNew, u"IDtm::InitNew", NewEnabled},
    {FdtCall::Config, u"IDtm::Config", Running},
    {FdtCall::SetCommunication, u"IDtm::SetCommunication", Configured},
    {FdtCall::ReleaseCommunication, u"IDtm::ReleaseCommunication", CommunicationSet},
    {FdtCall::PrepareToDelete, u"IDtm::PreparedToDelete", Configured},
    {FdtCall::PrepareToRelease, u"IDtm::PrepareToRelease", NewEnabled | Configured | Destroyed},
    {FdtCall::SetLanguage, u"IDtm::SetLanguage", NewEnabled | Running | Configured | CommunicationSet},
    {FdtCall::InvokeFunctionRequest, u"IDtm::InvokeFunctionRequest", InUse},
    {FdtCall::PrepareToReleaseCommunication, u"IDtm::PrepareToReleaseCommunication", Connectable},
    {FdtCall::PrivateDialogEnabled, u"IDtm::PrivateDialogEnabled", InUse},
    {FdtCall::GetFunctions, u"IDtm::GetFunctions", Started},
    {FdtCall::ActiveXInformation, u"IDtmActiveXInformation", Started},
    {FdtCall::Application, u"IDtmApplication", InUse},
    {FdtCall::Channel, u"IDtmChannel", Started},
    {FdtCall::Documentation, u"IDtmDocumentation", InUse},
    {FdtCall::Diagnosis, u"IDtmDiagnosis", InUse},
    {FdtCall::Information, u"IDtmInformation", Started | NewEnabled},
    {FdtCall::ImportExport, u"IDtmImportExport", Configured},
    {FdtCall::OnlineDiagnosis, u"IDtmOnlineDiagnosis", ReadyForDevice},
    {FdtCall::OnlineParameter, u"IDtmOnlineParameter", ReadyForDevice},
    {FdtCall::Parameter, u"IDtmParameter", InUse},
    {FdtCall::CommunicationEvents, u"IFdtCommunicationEvents", Connectable},
    {FdtCall::Events, u"IFdtEvents", Started},
    {FdtCall::FdtChannel, u"IFdtChannel", Started},
    {FdtCall::FdtChannelActiveXInformation, u"IFdtChannelActiveXInformation", Started},
    {FdtCall::OnAddChild, u"IFdtChannelSubTopology::OnAddChild", Started},
    {FdtCall::OnRemoveChild, u"IFdtChannelSubTopology::OnRemoveChild", Started},
    {FdtCall::SubTopologyScanRequest, u"IFdtChannelSubTopology::ScanRequest", ReadyForDevice},
    {FdtCall::ValidateAddChild, u"IFdtChannelSubTopology::ValidateAddChild", Started},
    {FdtCall::ValidateRemoveChild, u"IFdtChannelSubTopology::ValidateRemoveChild", Started},
    {FdtCall::Abort, u"IFdtCommunication::Abort", Connectable},
    {FdtCall::ConnectRequest, u"IFdtCommunication::ConnectRequest", Connectable},
    {FdtCall::DisconnectRequest, u"IFdtCommunication::DisconnectRequest", Connectable},
    {FdtCall::TransactionRequest, u"IFdtCommunication::TransactionRequest", Connectable},
    {FdtCall::GetSupportedProtocols, u"IFdtCommunication::GetSupportedProtocols", InUse},
    {FdtCall::SequenceBegin, u"IFdtCommunication::SequenceBegin", Connectable},
    {FdtCall::SequenceStart, u"IFdtCommunication::SequenceStart", Connectable},
    {FdtCall::SequenceEnd, u"IFdtCommunication::SequenceEnd", Connectable},
    {FdtCall::FunctionBlockData, u"IFdtFunctionBlockData", InUse},
    {FdtCall::Environment2, u"IDtm2::Environment2", NewCreated | ExistingCreated},
    {FdtCall::SetSystemGuiLabel, u"IDtm2::SetSystemGuiLabel", Started | NewEnabled},
    {FdtCall::Information2, u"IDtmInformation2", Started | NewEnabled},
    {FdtCall::HardwareIdentification, u"IDtmHardwareIdentification", Connectable},
    {FdtCall::CommunicationEvents2, u"IFdtCommunicationEvents2", Connectable},
    {FdtCall::SetChildrenAddresses, u"IFdtChannelSubTopology2::SetChildrenAddresses", Started},
    {FdtCall::ChannelScanRequest, u"IFdtChannelScan::ScanRequest", ReadyForDevice},
    {FdtCall::ChannelScanCancelAction, u"IFdtChannelScan::CancelAction", ReadyForDevice},
    {FdtCall::InstanceGetItemList, u"IDtmSingleInstanceDataAccess::GetItemList", InUse},
    {FdtCall::InstanceRead, u"IDtmSingleInstanceDataAccess::Read", InUse},
    {FdtCall::InstanceWrite, u"IDtmSingleInstanceDataAccess::Write", InUse},
    {FdtCall::DeviceCancelRequest, u"IDtmSingleDeviceDataAccess::CancelRequest", Connectable},
    {FdtCall::DeviceItemListRequest, u"IDtmSingleDeviceDataAccess::ItemListRequest", InUse},
    {FdtCall::DeviceReadRequest, u"IDtmSingleDeviceDataAccess::ReadRequest", ReadyForDevice},
    {FdtCall::DeviceWriteRequest, u"IDtmSingleDeviceDataAccess::WriteRequest", ReadyForDevice},
};

/// What a frame of version 1.2.1 takes; one of version 1.2 takes every call at any time.
constexpr CallRow<FrameCall> FrameCallRows[] = {
    {FrameCall::GetXMLSchemaPath, u"IFdtContainer::GetXMLSchemaPath", Started | NewEnabled | ExistingCreated},
    {FrameCall::LockDataSet, u"IFdtContainer::LockDataSet", Started},
    {FrameCall::SaveRequest, u"IFdtContainer::SaveRequest", Started},
    {FrameCall::UnlockDataSet, u"IFdtContainer::UnlockDataSet", Started},
    {FrameCall::OnApplicationClosed, u"IDtmEvents::OnApplicationClosed", Started},
    {FrameCall::OnDownloadFinished, u"IDtmEvents::OnDownloadFinished", Online},
    {FrameCall::OnErrorMessage, u"IDtmEvents::OnErrorMessage", Started | NewEnabled | ExistingCreated},
    {FrameCall::OnFunctionChanged, u"IDtmEvents::OnFunctionChanged", Started},
    {FrameCall::OnChannelFunctionChanged, u"IDtmEvents::OnChannelFunctionChanged", Started},
    {FrameCall::OnInvokedFunctionFinished, u"IDtmEvents::OnInvokedFunctionFinished", Started},
    {FrameCall::OnNavigation, u"IDtmEvents::OnNavigation", InUse},
    {FrameCall::OnOnlineStateChanged, u"IDtmEvents::OnOnlineStateChanged", Connectable},
    {FrameCall::OnParameterChanged, u"IDtmEvents::OnParameterChanged", Started},
    {FrameCall::OnPreparedToRelease, u"IDtmEvents::OnPreparedToRelease", Zombie},
    {FrameCall::OnPreparedToReleaseCommunication, u"IDtmEvents::OnPreparedToReleaseCommunication", Connectable},
    {FrameCall::OnPrint, u"IDtmEvents::OnPrint", Started},
    {FrameCall::OnProgress, u"IDtmEvents::OnProgress", InUse},
    {FrameCall::OnScanResponse, u"IDtmEvents::OnScanResponse", Online},
    {FrameCall::OnUploadFinished, u"IDtmEvents::OnUploadFinished", Online},
    {FrameCall::AuditTrailEvents, u"IDtmAuditTrailEvents", InUse},
    {FrameCall::ActiveX, u"IFdtActiveX", Started},
    {FrameCall::ActiveX2, u"IFdtActiveX2", Started},
    {FrameCall::BulkData, u"IFdtBulkData", Started | NewEnabled},
    {FrameCall::Dialog, u"IFdtDialog", Started},
    {FrameCall::Topology, u"IFdtTopology", InUse},
    {FrameCall::OnItemListResponse, u"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", InUse},
    {FrameCall::OnDeviceItemListChanged, u"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", InUse},
    {FrameCall::OnReadResponse, u"IDtmSingleDeviceDataAccessEvents::OnReadResponse", ReadyForDevice},
    {FrameCall::OnWriteResponse, u"IDtmSingleDeviceDataAccessEvents::OnWriteResponse", ReadyForDevice},
    {FrameCall::SingleInstanceDataAccessEvents, u"IDtmSingleInstanceDataAccessEvents", InUse},
};

template <typename Row, std::size_t Size, typename Key>
constexpr const Row* FindRow(const Row (&rows)[Size], Key key)
{
    const auto index = static_cast<std::size_t>(key);
    return index < Size ? &rows[index] : nullptr;
}

template <typename Row, std::size_t Size, typename Key>
constexpr bool AreInOrder(const Row (&rows)[Size], Key Row::*key)
{
    return std::ranges::all_of(rows, [&](const Row& row) { return FindRow(rows, row.*key) == &row; });
}
static_assert(AreInOrder(StateRows, &StateRow::state));
static_assert(AreInOrder(FdtCallRows, &CallRow<FdtCall>::call));
static_assert(AreInOrder(FrameCallRows, &CallRow<FrameCall>::call));

} // namespace

std::u16string_view StateName(DtmState state)
{
    const auto* row = FindRow(StateRows, state);
    return row ? row->name : u"?Unknown State?";
}

std::u16string_view ConditionName(FdtCall call)
{
    const auto* row = FindRow(FdtCallRows, call);
    return row ? row->name : u"? Unknown Condition ?";
}

std::u16string_view ConditionName(FrameCall call)
{
    const auto* row = FindRow(FrameCallRows, call);
    return row ? row->name : u"? Unknown Condition ?";
}

bool IsConditionAllowed(FrameCall call, DtmState state, Fdt::Version version)
{
    const auto* row = FindRow(FrameCallRows, call);
    return version == Fdt::Version::V1_2 || (row && row->allowed.Contains(state));
}

DtmState CDTMStateMachine::GetState() const
{
    const std::lock_guard lock(m_lock);
    return m_state;
}

void CDTMStateMachine::SetState(DtmState state, const Text& note, StateChange change)
{
    std::unique_lock lock(m_lock);
    const DtmState previous = m_state;
    if (state == previous)
        return;
    if (change == StateChange::Checked && !FindRow(StateRows, previous)->next.Contains(state)) {
        throw CBaseException(SourceLocation(u"CDTMBase::SetState"), ErrorCode::InvalidStateTransition,
                             Format(u"%s -> %s", StateName(previous), StateName(state)));
    }
    m_state = state;
    lock.unlock();
    m_tracker.NotifyStateChanged(previous, state, note);
}

bool CDTMStateMachine::IsConditionAllowed(FdtCall call) const
{
    const auto* row = FindRow(FdtCallRows, call);
    return row && row->allowed.Contains(GetState());
}
