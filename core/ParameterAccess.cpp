#include "core/ParameterAccess.h"

#include "core/DeviceWorker.h"
#include "core/MethodRuns.h"
#include "core/OnlineSession.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/MethodPage.h"
#include "framework/LogFailure.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/threads/Clock.h"
#include "runtime/Conversions.h"
#include "runtime/LanguageSupport.h"
#include "runtime/NamespaceManager.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

using namespace std::chrono_literals;

using namespace Ui;

namespace {

bool ReachesDevice(DataSetCode code)
{
    return code == DataSetCode::Unset || code == DataSetCode::Online;
}

DataSetId ToDataSetId(DataSetCode code)
{
    switch (code) {
    case DataSetCode::Offline:
        return DataSetId::Offline;
    case DataSetCode::Unset:
    case DataSetCode::Online:
    case DataSetCode::KnownOnline:
    case DataSetCode::KnownOnline12:
        return DataSetId::Online;
    }
    throw CBaseException(ErrorCode::InvalidArgument, CConversions::long_to_string(static_cast<std::int32_t>(code)));
}

CDeviceWorker::Place ToPlace(bool first)
{
    return first ? CDeviceWorker::Place::First : CDeviceWorker::Place::Last;
}

bool HasPreEditActions(const Text& viewData)
{
    return GetXMLLoader().LoadFromString(viewData).DocumentElement().GetAttribute(Attribute::PreEditActionFlag) == u"1";
}

void ShowAsNotAvailable(IVirtualMemory& dataSet, std::int32_t parameterId)
{
    if (CPrimitiveParameter* parameter = dataSet.FindPrimitiveParameter(parameterId)) {
        parameter->InvalidateValue();
        parameter->RunUpdaters();
    }
    dataSet.Notify(UpdateCode::ValueRefreshed, parameterId);
}

/// Returns whether somebody has read or entered the value. Any other is a default, or another device's.
bool HasValue(const CPrimitiveParameter& parameter)
{
    const CValueWrapper& value = parameter.GetValueWrapper();
    return parameter.IsKnown() || !value.IsEditUnchanged() || value.GetOrder() != 0;
}

void RegisterUserDocumentation(CDocumentationService& service, const Text& text)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(text);
    const std::u16string functionId =
        CXMLUtilities::GetAttributeValue(document, u"//UserDocumentation", Attribute::FunctionId, Presence::Mandatory);
    service.RegisterUserDocumentation(CConversions::to_long(functionId),
                                      document.SelectSingleNode(u"//UserDocumentation/DocumentationData").ToXml());
}

} // namespace

IUIService& CParameterAccess::GetUIService()
{
    return m_worker.GetDevice().GetModel().GetUIService();
}

ICommunicationOptimizer& CParameterAccess::GetOptimizer()
{
    return m_worker.GetDevice().GetModel().GetCommunicationService().GetOptimizer();
}

UserRoles CParameterAccess::GetUserRoles() const
{
    return m_worker.GetInstance().GetUserInfo().GetUserRoleMask();
}

// Calls that only need the data sets

Text CParameterAccess::GetLayoutDescription(const Text& progId, DataSetCode dataSetCode)
{
    return GetUIService().GetLayoutDescription(GetUserRoles(), progId, ToDataSetId(dataSetCode));
}

Text CParameterAccess::GetViewLayoutDescription(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId)
{
    return GetUIService().GetViewLayoutDescription(GetUserRoles(), progId, ToDataSetId(dataSetCode), viewId);
}

Text CParameterAccess::GetViewDataByViewId(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId)
{
    return GetUIService().GetViewData(GetUserRoles(), progId, ToDataSetId(dataSetCode), viewId);
}

Text CParameterAccess::GetViewData(DataSetCode dataSetCode, const Text& controls)
{
    return GetUIService().GetViewData(ToDataSetId(dataSetCode), controls);
}

Text CParameterAccess::GetParameterDescription(DataSetCode dataSetCode, std::int32_t parameterId)
{
    return GetUIService().GetParameterDescription(ToDataSetId(dataSetCode), parameterId);
}

ParameterTypeClass CParameterAccess::GetParameterTypeClass(DataSetCode dataSetCode, std::int32_t parameterId)
{
    return GetUIService().GetParameterTypeClass(ToDataSetId(dataSetCode), parameterId);
}

Text CParameterAccess::SetParameterValue(DataSetCode dataSetCode, std::int32_t parameterId, const Text& value)
{
    const Text refusal = GetUIService().SetEngineeringValue(ToDataSetId(dataSetCode), parameterId, value);
    RefreshNavigation(dataSetCode);
    return refusal;
}

void CParameterAccess::RefreshNavigation(DataSetCode dataSetCode)
{
    const DataSetId dataSet = ToDataSetId(dataSetCode);
    const std::u16string_view control = dataSet == DataSetId::Offline ? OfflineControl : OnlineControl;
    m_worker.GetInstance().GetUIManager().NotifyControl(
        control, UpdateCode::NavigationChanged, GetUIService().GetNavigationLayoutDescription(control, dataSet));
}

std::optional<DataSetCode> CParameterAccess::FindDataSetCode(const Text& functionCall)
{
    switch (CFunctionManager::GetFunctionId(functionCall)) {
    case OnlineFunction:
        return DataSetCode::Online;
    case OfflineFunction:
        return DataSetCode::Offline;
    default:
        return std::nullopt;
    }
}

// Single parameters

bool CParameterAccess::RequestParameterRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                            bool first)
{
    IVirtualMemory& online = m_worker.GetDevice().GetDataSet(DataSetId::Online);
    CParameterBase* parameter = online.FindParameter(parameterId);
    if (!parameter || parameter->GetKind() == ParameterKind::Image || !parameter->GetPrimaryFlag())
        return false;

    if (m_worker.GetInstance().GetStatus().GetState() != DtmState::Online) {
        ShowAsNotAvailable(online, parameterId);
        return false;
    }
    return QueueRead(dataSetCode, requester, parameterId, first);
}

bool CParameterAccess::QueueRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first)
{
    if (!GetOptimizer().IsReadRequired(parameterId))
        return false;

    auto request = std::make_unique<CommandRequest>(CommandRequest::Kind::ReadParameter, requester,
                                                    [&worker = m_worker, dataSetCode, parameterId] {
                                                        if (ReachesDevice(dataSetCode))
                                                            COnlineSession(worker).ReadParameter(parameterId);
                                                    });
    // A read that has failed must not keep others from trying.
    request->onEnd = [&optimizer = GetOptimizer(), parameterId](bool) {
        optimizer.UnmarkCommandParameters(parameterId);
    };
    if (m_worker.QueueRequest(std::move(request), ToPlace(first)))
        return true;
    for (const std::int32_t id : GetOptimizer().GetCommandParameters(parameterId))
        ShowAsNotAvailable(m_worker.GetDevice().GetDataSet(DataSetId::Online), id);
    return false;
}

bool CParameterAccess::RequestParameterWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                             bool first)
{
    const CParameterBase* parameter = m_worker.GetDevice().GetDataSet(DataSetId::Online).FindParameter(parameterId);
    return parameter && parameter->GetPrimaryFlag() && QueueWrite(dataSetCode, requester, parameterId, first);
}

bool CParameterAccess::QueueWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId, bool first)
{
    // Values that the write changes may be read again.
    GetOptimizer().UnmarkCommandParameters(parameterId);
    std::function<void()> write = [] {};
    if (ReachesDevice(dataSetCode)) {
        CDevice& device = m_worker.GetDevice();
        if (!HasValue(device.GetDataSet(DataSetId::Online).GetPrimitiveParameter(parameterId)))
            return false;
        write = [&worker = m_worker, parameterId, order = std::make_shared<CDeviceOrder>(device, parameterId)] {
            COnlineSession(worker).WriteParameter(*order, parameterId);
        };
    }
    return m_worker.QueueRequest(
        std::make_unique<CommandRequest>(CommandRequest::Kind::WriteParameter, requester, std::move(write)),
        ToPlace(first));
}

void CParameterAccess::CancelRequests(CommandRequest::Kind kind, const Text* requester)
{
    m_worker.RemoveRequests(kind, requester);
    GetOptimizer().Reset();
}

// Edit sessions

bool CParameterAccess::ManageEditSession(DataSetCode dataSetCode, EditSessionAction action, const Text& text)
{
    switch (action) {
    case EditSessionAction::CancelConsistencyUpload:
        if (text != u"CancelConsistencyUpload")
            return true;
        m_worker.GetDevice().CancelReading();
        return false;
    case EditSessionAction::ConfirmClose:
        if (dataSetCode == DataSetCode::Offline)
            m_edits.ConfirmCloseOfflineEdit();
        else if (dataSetCode == DataSetCode::Online)
            m_edits.DiscardOnlineEntries();
        return true;
    case EditSessionAction::Commit:
        CommitDataSetEdit(dataSetCode);
        return false;
    case EditSessionAction::Cancel:
        m_worker.GetDevice().GetDataSet(ToDataSetId(dataSetCode)).CancelEdit();
        return false;
    case EditSessionAction::ApplyValue:
        LogFailure(m_worker.GetInstance().GetStatus(), SourceLocation(), [&] { ApplyParameterValue(text); });
        return false;
    case EditSessionAction::RefreshNavigation:
        RefreshNavigation(dataSetCode);
        return false;
    case EditSessionAction::ReportUploadFailure:
        return m_worker.GetDevice().BeginTellingUser();
    case EditSessionAction::Print:
        // The frame may ask for the document within this call, so the worker must be free.
        m_worker.GetDevice().GetDocumentationService().RequestPrinting(CConversions::to_long(text));
        return true;
    default:
        return m_worker.GetRequestCount() < m_maxRequestCount && QueueEditAction(dataSetCode, action, text);
    }
}

bool CParameterAccess::QueueEditAction(DataSetCode dataSetCode, EditSessionAction action, const Text& text)
{
    const bool reachesDevice = ReachesDevice(dataSetCode);
    switch (action) {
    case EditSessionAction::CheckConsistency:
        if (reachesDevice)
            QueueConsistencyCheck(text);
        return true;
    case EditSessionAction::ReadParameter:
        QueueRead(dataSetCode, {}, CConversions::to_long(text), false);
        return true;
    case EditSessionAction::WriteParameter:
        return QueueWrite(dataSetCode, {}, CConversions::to_long(text), true);
    case EditSessionAction::CancelReads:
        if (reachesDevice)
            CancelRequests(CommandRequest::Kind::ReadParameter, nullptr);
        return true;
    case EditSessionAction::CancelWrites:
        if (reachesDevice)
            m_worker.RemoveRequests(CommandRequest::Kind::WriteParameter);
        return true;
    case EditSessionAction::RegisterUserDocumentation:
        m_worker.Start(); // Only this action is possible before there is a connection, which starts the worker.
        return m_worker.QueueRequest(std::make_unique<CommandRequest>([&worker = m_worker, text] {
            RegisterUserDocumentation(worker.GetDevice().GetDocumentationService(), text);
        }));
    case EditSessionAction::RunPreEditActions:
        return HasPreEditActions(GetViewData(dataSetCode, text)) &&
               QueueEditMethods(dataSetCode, [text](COnlineSession& device) { device.ExecutePreEditAction(text); });
    case EditSessionAction::RunPostEditActions: {
        const std::int32_t id = CConversions::to_long(text);
        IVirtualMemory& dataSet = m_worker.GetDevice().GetDataSet(ToDataSetId(dataSetCode));
        if (dataSet.HasParameter(id) && !dataSet.FindPrimitiveParameter(id))
            return false;
        return !dataSet.GetPrimitiveParameter(id).GetAttributes().actions.postEdit.empty() &&
               QueueEditMethods(dataSetCode, [id](COnlineSession& device) { device.ExecutePostEditAction(id); });
    }
    case EditSessionAction::ExecuteCommand:
        return m_worker.QueueRequest(std::make_unique<CommandRequest>([&worker = m_worker, reachesDevice, text] {
            if (reachesDevice)
                COnlineSession(worker).ExecuteCommand(text);
        }));
    default:
        return true;
    }
}

/// The user interfaces show a page and are locked until the methods have ended.
bool CParameterAccess::QueueEditMethods(DataSetCode dataSetCode, std::function<void(COnlineSession&)> methods)
{
    IControlNotifier& controls = m_worker.GetInstance().GetUIManager();
    controls.NotifyAllControls(UpdateCode::EditActionStarted,
                               CMethodPage(GetLanguageText(TextKey{u"DTMCOREIMPL_EDITACTION_RUN"})).GetXml());
    auto request = std::make_unique<CommandRequest>(
        [&worker = m_worker, dataSetCode, methods = std::move(methods), run = m_methodRuns.Announce()] {
            COnlineSession device(worker);
            if (run->Begin() && ReachesDevice(dataSetCode) && worker.GetDevice().IsCommunicationSet())
                methods(device);
        });
    request->onEnd = [&controls](bool) { controls.NotifyAllControls(UpdateCode::EditActionFinished, {}); };
    request->reportsRefusal = false; // The user interface would take it for the end of its next methods.
    return m_worker.QueueRequest(std::move(request));
}

void CParameterAccess::QueueConsistencyCheck(const Text& reason)
{
    CDevice& device = m_worker.GetDevice();
    if (reason != RepeatedCheck)
        device.LetUserTryAgain();
    else if (device.IsCommunicationSet())
        device.ForgetFailedCheck();
    else
        return;
    if (!device.BeginCheck())
        return;
    GetOptimizer().Reset();
    auto request = std::make_unique<CommandRequest>([&device] {
        GetClock().Sleep(500ms); // Lets the user interface open first.
        device.EnsureConsistentOnlineData();
    });
    // Windows wait for an end, even when there was nothing to check.
    request->onEnd = [&device](bool) {
        device.EndCheck();
        device.NotifyOfIdentity();
    };
    m_worker.QueueRequest(std::move(request), CDeviceWorker::Place::First);
}

void CParameterAccess::CommitDataSetEdit(DataSetCode dataSetCode)
{
    if (dataSetCode == DataSetCode::Offline)
        m_edits.CommitOfflineEdit();
    if (dataSetCode != DataSetCode::Online)
        return;

    m_worker.GetDevice().ForgetFailedCheck();
    m_waitingOrders->Add(m_worker.GetDevice());
    auto request = std::make_unique<CommandRequest>([&worker = m_worker, orders = m_waitingOrders] {
        const auto order = orders->TakeFirst();
        // From here on, the session itself tells the user what was not written.
        LogFailure(worker.GetInstance().GetStatus(), SourceLocation(),
                   [&] { COnlineSession(worker).ApplyModifedOnlineParameters(*order); });
        return true;
    });
    request->onEnd = [&worker = m_worker, orders = m_waitingOrders](bool hasBegun) {
        // The window may be closed already, so the user would believe that the changes were written.
        if (!hasBegun)
            LogFailure(worker.GetInstance().GetStatus(), SourceLocation(),
                       [&] { COnlineSession(worker).GiveUpChanges(*orders->TakeFirst()); });
        worker.GetInstance().GetUIManager().NotifyAllControls(UpdateCode::WritingFinished, {});
    };
    m_worker.QueueRequest(std::move(request), CDeviceWorker::Place::First);
}

/// A refused value is not committed.
void CParameterAccess::ApplyParameterValue(const Text& applyData)
{
    const Xml::Document document = GetXMLLoader().LoadFromString(applyData, Validation::On);
    if (!document.SelectSingleNode(u"//ApplyData"))
        return;
    const auto read = [&](std::u16string_view name) {
        return CXMLUtilities::GetAttributeValue(document, u"//ApplyData", name, Presence::Mandatory);
    };
    const std::int32_t parameterId = CConversions::to_long(read(Attribute::EditedParameterId));
    if (SetParameterValue(DataSetCode::Offline, parameterId, read(Attribute::NewValue)).IsEmpty())
        m_edits.CommitOfflineEdit();
}
