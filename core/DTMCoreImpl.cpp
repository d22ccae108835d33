#include "core/DTMCoreImpl.h"

#include "core/CustomViews.h"
#include "core/Printing.h"
#include "core/ProcedureCount.h"
#include "core/SupportedLanguage.h"
#include "core/reports/DirManager.h"
#include "device_model/PrimitiveParameter.h"
#include "framework/ContextHelp.h"
#include "framework/DTMInformationDocument.h"
#include "framework/LogFailure.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "positioner/ParameterIds.h"
#include "runtime/BaseException.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/LanguageSupport.h"
#include "runtime/UserDialog.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

CDTMCoreImpl::CDTMCoreImpl()
    : m_worker(std::make_shared<CDeviceWorker>(ShareParts()))
    , m_transfers(*m_worker)
    , m_graphTests(*m_worker)
    , m_methodRuns(*m_worker)
    , m_reports(*m_worker)
    , m_parameterAccess(*m_worker, m_transfers, m_methodRuns)
{
}

CDTMCoreImpl::~CDTMCoreImpl()
{
    try {
        // The connection was usually closed long ago. If not, the worker would wait for an answer that never comes.
        m_worker->GetDevice().TerminateCommunication();
        m_worker->Stop();
    } catch (const CBaseException&) {
        // The frame releases the instance from within a request, which must end first.
        CInvokeDecoupler::StartDecoupledThread([worker = m_worker] { worker->Stop(); });
    }
}

bool CDTMCoreImpl::OnFinalConstruct(std::u16string_view moduleFolder)
{
    m_moduleFolder = moduleFolder;
    m_reports.SetTemplateFolder(CombinePath(moduleFolder, u"ReportTemplates"));
    m_settings = ReadSettings(CombinePath(moduleFolder, u"XML/DTMSettings.xml"));
    m_branding.Initialize(moduleFolder, u"XML/DTMInfo.xml");
    return Initialize();
}

void CDTMCoreImpl::Callback_InitializeLogging()
{
    InitializeLogging(m_settings.log);
}

void CDTMCoreImpl::Callback_SetLanguage(const Text& languageId)
{
    const Text current = GetLanguageSupport().GetLanguage();
    if (languageId == current)
        return;

    const std::u16string file = CombinePath(m_moduleFolder, u"NLS/Language.xml");
    const SupportedLanguage language = FindSupportedLanguage(file, languageId);
    if (language.id != current)
        GetLanguageSupport().SetLanguageFromFile(file, language.id, true);
    if (!language.isSupported) {
        throw CBaseException(u"Language ID not supported", languageId);
    }
    if (language.id != current)
        GetUIManager().NotifyAllControls(UpdateCode::StatusChanged, u"<DTMInfo languageChanged='1'/>");
}

// The life of an instance

CDeviceType CDTMCoreImpl::FindDeviceType(std::u16string_view name)
{
    CDTMInformationDocument known(GetStatus());
    Callback_FillInformationDocument(known);
    for (std::size_t i = 0; i < known.GetDeviceTypeCount(); ++i) {
        if (CDeviceType deviceType = known.GetDeviceType(i); deviceType.GetVerInfo_Name() == name)
            return deviceType;
    }
    return {};
}

bool CDTMCoreImpl::Callback_IsDeviceTypeSupported(const CDeviceType& deviceType)
{
    return !FindDeviceType(deviceType.GetVerInfo_Name()).IsEmpty();
}

void CDTMCoreImpl::Callback_RenewDeviceType(CDeviceType& deviceType)
{
    deviceType = FindDeviceType(deviceType.GetVerInfo_Name());
}

/// This is called again when a stored instance is loaded after it couldn't be read the first time.
void CDTMCoreImpl::Callback_InitNew(const CDeviceType& deviceType)
{
    CDevice& device = m_worker->GetDevice();
    const std::u16string deviceTypeName = deviceType.GetVerInfo_Name();
    device.NameAfterType(deviceTypeName);
    device.GetSlaveAddress().SetSlaveAddress(0);
    const bool isFirst = !device.HasModel();
    if (isFirst) {
        device.CreateModel(m_branding.GetLargeDevicePicturePath(deviceTypeName));
        device.GetModel().GetMethodEnvironment().factoryDefaultGuard = m_settings.factoryDefaultGuard;
        RegisterUserInterfaces();
    }
    device.LinkSlaveAddressWithDeviceModel();
    if (!isFirst)
        return;

    m_worker->Observe();
    // Stored instances hold these objects in the same order.
    GetPersistenceManager().AddPersistentObject(device.GetTag());
    GetPersistenceManager().AddPersistentObject(device.GetSlaveAddress());
    GetPersistenceManager().AddPersistentObject(device.GetModel().GetPersistenceService().GetPersistence());
}

void CDTMCoreImpl::RegisterUserInterfaces()
{
    using enum Availability;
    CFunctionManager& functions = GetFunctionManager();
    functions.AddStandardFunction(OfflineFunction, Fdt::ApplicationId::OfflineParameterize, OfflineControl, Always,
                                  Printable::Yes);
    functions.AddStandardFunction(OnlineFunction, Fdt::ApplicationId::OnlineParameterize, OnlineControl,
                                  WithCommunication, Printable::Yes);
    functions.AddStandardFunction(CompareFunction, Fdt::ApplicationId::Diagnosis, CompareControl, WithCommunication,
                                  Printable::No);
    functions.AddFunction(ParametersReportFunction, TextKey{u"parameters_report"}, WithCommunication, Printable::No);
    functions.AddFunction(TestResponseFolderFunction, TextKey{u"test_response_folder"}, Always, Printable::No);
    functions.AddFunction(ReportFolderFunction, TextKey{u"report_folder"}, Always, Printable::No);
    functions.AddActiveXFunction(AboutFunction, TextKey{u"DTMCOREIMPL_ABOUTDTM_FUNCTION_LABEL"}, AboutControl, Always,
                                 Printable::No);
}

bool CDTMCoreImpl::Callback_SetCommunication()
{
    // This throws while the former channel is still being closed.
    m_worker->Start();
    m_worker->GetDevice().SetCommunication();
    return true;
}

CommunicationRelease CDTMCoreImpl::Callback_PrepareToReleaseCommunication()
{
    if (!m_worker->GetDevice().GetModel().GetOperations().CanCancelImmediately()) {
        GetNotification().SignalError(GetLanguageText(TextKey{u"METHOD_CANNOT_CANCEL"}));
        return CommunicationRelease::Refused;
    }
    m_worker->StartShutdown();
    return CommunicationRelease::Deferred;
}

bool CDTMCoreImpl::Callback_PrepareToRelease()
{
    // The worker can't stop while it waits for this call to return.
    if (m_worker->IsServingCaller())
        throw CBaseException(ErrorCode::DtmIsBusy);
    return true;
}

void CDTMCoreImpl::Callback_Release()
{
    m_isReleased = true; // Nobody may start the worker again while it stops.
    m_worker->Stop();
    if (m_worker->MustRestore())
        GetNotification().SignalError(GetLanguageText(TextKey{u"DEVICE_NOT_RESTORED"}));
}

FunctionResult CDTMCoreImpl::Callback_InvokeFunction(std::int32_t functionId, const Text& invokeId)
{
    switch (functionId) {
    case TestResponseFolderFunction:
        OpenFolderInExplorer(*m_worker, GetTestResponseFolder(m_worker->GetDevice().GetDataSet(DataSetId::Online)));
        return FunctionResult::Succeeded;
    case ReportFolderFunction:
        OpenFolderInExplorer(*m_worker, GetReportFolder());
        return FunctionResult::Succeeded;
    case ParametersReportFunction:
        if (!CheckPrinting() ||
            !AskWhetherToCreateReport(*m_worker, GetLanguageText(TextKey{u"ASK_WHETHER_TO_CREATE_PARAMETERS_REPORT"})))
            return FunctionResult::Succeeded;
        m_reports.CreateOfParameters(GetUserInfo().GetUserRoleMask(), invokeId);
        return FunctionResult::Deferred;
    default:
        return FunctionResult::Failed;
    }
}

bool CDTMCoreImpl::CheckPrinting()
{
    if (!MayNeedUser())
        return true;
    GetNotification().SignalError(GetLanguageText(TextKey{u"NO_PRINTING_METHOD_RUNNING"}));
    return false;
}

bool CDTMCoreImpl::CheckWaitingForPrinting(const Text& functionCall)
{
    if (!CheckPrinting())
        return false;
    // Stored values are printed at once, unless the worker is busy for long.
    const bool needsWait = CFunctionManager::GetFunctionId(functionCall) == OnlineFunction || IsDeviceBusy();
    if (!needsWait || !CProcedureCount::IsAnyLeftAnywhere())
        return true;
    GetNotification().SignalError(GetLanguageText(TextKey{u"NO_PRINTING_OTHER_METHOD_RUNNING"}));
    return false;
}

// Documents

void CDTMCoreImpl::Callback_FillInformationDocument(CDTMInformationDocument& document)
{
    document.LoadTemplate(m_branding.GetDTMInformation().ToXml());
    for (std::size_t i = 0; i < document.GetDeviceTypeCount(); ++i) {
        CDeviceType deviceType = document.GetDeviceType(i);
        const std::u16string icon = m_branding.GetDeviceIconPath(deviceType.GetVerInfo_Name());
        if (!icon.empty())
            deviceType.AddDeviceIcon(std::nullopt, icon);
    }
}

Text CDTMCoreImpl::Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType, const Text& protocolId)
{
    return m_branding.GetDeviceIdentInformation(deviceType.GetVerInfo_Name(), protocolId).ToXml();
}

void CDTMCoreImpl::Callback_FillParameterDocument(CDTMParameterDocument& document)
{
    document.SetBusInformation(m_worker->GetDevice().GetSlaveAddress());
    m_worker->GetDevice().GetModel().GetExportService().WriteExportedVariables(document.GetDocument());
}

/// Everything that can be refused is read first, so a refused document changes nothing.
bool CDTMCoreImpl::Callback_SetParameterDocument(CDTMParameterDocument& document)
{
    // A transfer replaces the values when it ends, or brings back those of its start.
    if (m_transfers.AreAccepted())
        throw CBaseException(ErrorCode::DtmIsBusy);
    CDevice& device = m_worker->GetDevice();
    const Text tag = document.GetTag();
    CDeviceTag::Check(tag);
    CSlaveAddressInfo newAddress;
    document.GetBusInformation(newAddress);
    if (!newAddress.IsValid()) {
        throw CBaseException(GetLanguageText(TextKey{u"PARAMETER_DOCUMENT_WITHOUT_ADDRESS"}), newAddress.WriteToXML());
    }

    IVirtualMemory& offline = device.GetDataSet(DataSetId::Offline);
    const CBinaryBuffer formerValues = offline.GetImage(ImageView::Stored);
    if (document.HasExportedVariables())
        device.GetModel().GetExportService().ReadExportedParameters(document.GetDocument());

    const bool isOtherAddress = !newAddress.IsEqual(device.GetSlaveAddress());
    const bool hasChanged =
        isOtherAddress || tag != device.GetTag().GetValue() || offline.GetImage(ImageView::Stored) != formerValues;
    device.SetGivenTag(tag);
    document.GetBusInformation(device.GetSlaveAddress());
    device.LinkSlaveAddressWithDeviceModel();
    // Any request makes the worker leave the former address. The windows then look for the device at the new one.
    if (isOtherAddress)
        m_worker->QueueRequest(std::make_unique<CommandRequest>([] {}));
    return hasChanged;
}

void CDTMCoreImpl::Callback_UpdateFunctionStatus(Xml::Document& functions, Fdt::OperationPhase)
{
    // The compare window can't show a second test.
    if (m_graphTests.IsTestRunning())
        CXMLUtilities::SetNodeValue(functions, Format(u"//*[@functionId='%d']/Status/@enabled", CompareFunction), u"0");
}

// Properties, which user interfaces know by name

Variant CDTMCoreImpl::Callback_GetItem(const Text& name)
{
    struct Item
    {
        std::u16string_view name;
        Variant (*get)(CDTMCoreImpl& core);
    };
    static constexpr Item items[] = {
        {Ui::Property::Manufacturer,
         [](CDTMCoreImpl& core) -> Variant { return Text(core.GetDeviceType().GetVerInfo_Vendor()); }},
        {Ui::Property::CompanyLogoPath,
         [](CDTMCoreImpl& core) -> Variant { return Text(core.m_branding.GetCompanyLogoPath()); }},
        {Ui::Property::CompanyHomePageURL,
         [](CDTMCoreImpl& core) -> Variant { return Text(core.m_branding.GetCompanyHomePageURL()); }},
        {Ui::Property::DeviceImagePath,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(core.m_branding.GetDevicePicturePath(core.GetDeviceType().GetVerInfo_Name()));
         }},
        {Ui::Property::AboutViewURL,
         [](CDTMCoreImpl& core) -> Variant { return Text(core.m_branding.GetAboutFilePath()); }},
        {Ui::Property::DTMVersion,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(CXMLUtilities::GetAttributeValue(core.m_branding.GetDTMInformation(),
                                                          u"./DtmInfo/fdt:VersionInformation", u"version"));
         }},
        {Ui::Property::DeviceCategory,
         [](CDTMCoreImpl&) -> Variant { return GetLanguageText(TextKey{u"ID_CATEGORY_OF_DEVICE"}); }},
        {Ui::Property::LanguageCode, [](CDTMCoreImpl&) -> Variant { return GetLanguageSupport().GetLanguage(); }},
        {Ui::Property::CyclicTimeInterval,
         [](CDTMCoreImpl& core) -> Variant { return core.m_settings.cyclicTimeInterval.count(); }},
        {Ui::Property::OfflineUIIcons,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(core.m_worker->GetDevice().GetModel().GetUIService().GetNavigationLayoutDescription(
                 OfflineControl, DataSetId::Offline));
         }},
        {Ui::Property::HasUnappliedChanges,
         [](CDTMCoreImpl& core) -> Variant {
             return core.m_worker->GetDevice().GetDataSet(DataSetId::Offline).HasEditChanges();
         }},
        {Ui::Property::IsIdentityCheckNeeded,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(core.m_worker->GetDevice().IsIdentityCheckNeeded() ? u"1" : u"0");
         }},
        {Ui::Property::IsConsistencyUploadNeeded,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(core.m_worker->GetDevice().IsConsistencyUploadNeeded() ? u"1" : u"0");
         }},
        {Ui::Property::IsDeviceBusy,
         [](CDTMCoreImpl& core) -> Variant { return Text(core.IsDeviceBusy() ? u"1" : u"0"); }},
        {Ui::Property::IsWorking, [](CDTMCoreImpl& core) -> Variant { return core.m_worker->IsWorking(); }},
        {Ui::Property::MustRestoreDevice, [](CDTMCoreImpl& core) -> Variant { return core.m_worker->MustRestore(); }},
        {Ui::Property::DownloadedParameters,
         [](CDTMCoreImpl& core) -> Variant {
             return Text(core.m_worker->GetDevice().GetModel().GetDownloadService().GetParameterNames());
         }},
        {Ui::Property::HasTakenOverValues,
         [](CDTMCoreImpl& core) -> Variant {
             return core.m_worker->GetDevice().GetModel().GetDownloadService().HasTakenOverValues();
         }},
        {Ui::Property::TempImageFileName, [](CDTMCoreImpl&) -> Variant { return Text(PathText(GetTempImagePath())); }},
        {Ui::Property::GetTestResponseFolder,
         [](CDTMCoreImpl& core) -> Variant {
             const auto folder = GetTestResponseFolder(core.m_worker->GetDevice().GetDataSet(DataSetId::Online));
             // A valve can be tested without it.
             LogFailure(core.GetStatus(), SourceLocation(), [&] { MakeFolder(folder); });
             return Text(PathText(folder));
         }},
        {Ui::Property::TemperatureUnit, [](CDTMCoreImpl& core) -> Variant { return core.GetTemperatureUnit(); }},
    };
    RefuseWhenReleased();
    const auto item = std::ranges::find(items, std::u16string_view(name), &Item::name);
    return item != std::end(items) ? item->get(*this) : Variant();
}

Text CDTMCoreImpl::GetTemperatureUnit()
{
    constexpr std::uint32_t celsius = 32;
    constexpr std::uint32_t fahrenheit = 33;
    const auto& unit =
        m_worker->GetDevice().GetDataSet(DataSetId::Online).GetPrimitiveParameter(ParameterIds::vTempUnit);
    switch (unit.GetValueWrapper().GetUInt32(ImageView::Stored)) {
    case celsius:
        return GetLanguageText(TextKey{u"degC"});
    case fahrenheit:
        return GetLanguageText(TextKey{u"degF"});
    default:
        return u"";
    }
}

bool CDTMCoreImpl::Callback_SetItem(const Text& name, const Variant& value)
{
    const SourceLocation location(u"CDTMCoreImpl::Callback_SetItem");
    RefuseWhenReleased(location);
    if (name == Ui::Property::MaxNumberOfWorkerQueueItems) {
        m_parameterAccess.SetMaxRequestCount(ToNumber<std::uint32_t>(value));
        return true;
    }
    if (name == Ui::Property::PrintRequest) {
        m_worker->GetDevice().GetDocumentationService().RequestPrinting(ToNumber<std::int32_t>(value));
        return true;
    }
    if (name == Ui::Property::ShowHelp) {
        const auto folder = NativePath(CombinePath(m_moduleFolder, GetLanguageText(TextKey{u"DTM_ONLINE_HELP"})));
        // The program that shows the help may run long after the instance.
        const auto onFailure = [weakWorker = m_worker->weak_from_this(), folder] {
            CInvokeDecoupler::StartDecoupledThread([weakWorker, folder] {
                if (const auto worker = weakWorker.lock())
                    worker->GetInstance().GetNotification().SignalError(
                        Format(GetLanguageText(TextKey{u"HELP_NOT_OPENED"}), PathText(folder / "0.html")));
            });
        };
        return !GetStatus().IsPrivateDialogEnabled() ||
               ShowHtmlHelpContext(folder, ToNumber<std::uint32_t>(value), onFailure) ||
               ShowHtmlHelpContext(folder, 0, onFailure);
    }
    if (name == Ui::Property::PrintZVQ50Report) {
        const int exchangeCount = m_worker->GetDevice().GetExchangeCount(); // The user may take long to answer.
        if (AskWhetherToCreateReport(*m_worker, GetLanguageText(TextKey{u"ASK_WHETHER_TO_CREATE_REPORT"})))
            m_reports.CreateForWindow(ToText(value), exchangeCount, !MayNeedUser());
        return false;
    }
    if (name == Ui::Property::RefreshCustomView) {
        QueueRefreshCustomView(*m_worker, ToNumber<std::int32_t>(value));
        return false;
    }
    if (name == Ui::Property::RunStepTest) {
        m_graphTests.QueueStepTest(ToNumber<std::int32_t>(value));
        return false;
    }
    if (name == Ui::Property::SetCompareViewStatus) {
        m_graphTests.SetCompareViewStatus(IsTrue(ToNumber<VariantBool>(value)));
        return false;
    }
    if (name == Ui::Property::SynchronizeParameter) {
        // Valve tests send the stored settings.
        const auto id = ToNumber<std::int32_t>(value);
        IVirtualMemory& online = m_worker->GetDevice().GetDataSet(DataSetId::Online);
        if (online.HasParameter(id))
            online.GetPrimitiveParameter(id).GetValueWrapper().CommitEdit();
        return false;
    }
    throw CBaseException(location, ErrorCode::ItemNotFound, name);
}

// Calls from other libraries

void CDTMCoreImpl::RefuseWhenReleased(const SourceLocation& location) const
{
    if (m_isReleased)
        throw CBaseException(location, ErrorCode::NotInitialized);
}

/// Stores the result of the work. When the work fails, the result is empty, and the log says why.
template <typename Value, typename Work>
HRESULT CDTMCoreImpl::Answer(const SourceLocation& location, Value* result, const Work& work)
{
    if (!result)
        return E_POINTER;
    *result = {};
    try {
        RefuseWhenReleased(location);
        *result = work();
        return S_OK;
    } catch (...) {
        LogCurrentException(GetStatus().GetTag(), location);
        return E_FAIL;
    }
}

/// Stores whether the work was done or accepted. After the release, nothing is accepted. That doesn't count as a
/// failure, as a user interface may still be closing.
template <typename Work>
HRESULT CDTMCoreImpl::AnswerWhether(const SourceLocation& location, VariantBool* result, const Work& work)
{
    if (m_isReleased && result) {
        *result = VARIANT_FALSE;
        return S_OK;
    }
    return Answer(location, result, [&] { return ToVariantBool(work()); });
}

/// The frame sees a failure only as a negative or empty result.
template <typename Value, typename Work>
HRESULT CDTMCoreImpl::AnswerFrame(const SourceLocation& location, Value* result, const Work& work)
{
    const HRESULT answer = Answer(location, result, work);
    return answer == E_FAIL ? S_OK : answer;
}

HRESULT CDTMCoreImpl::GetDocumentation(const Text& functionCall, Text* documentation)
{
    return AnswerFrame(SourceLocation(u"CDTMCoreImpl::_GetDocumentation"), documentation, [&] {
        if (!CheckWaitingForPrinting(functionCall))
            return Text(u"");
        return ::GetDocumentation(*m_worker, functionCall, GetUserInfo().GetUserRoleMask());
    });
}

HRESULT CDTMCoreImpl::UploadRequest(const Text& invokeId, const Text&, VariantBool* result)
{
    return AnswerFrame(SourceLocation(), result,
                       [&] { return ToVariantBool(m_transfers.Request(CTransfers::Upload, invokeId)); });
}

HRESULT CDTMCoreImpl::DownloadRequest(const Text& invokeId, const Text&, VariantBool* result)
{
    return AnswerFrame(SourceLocation(), result,
                       [&] { return ToVariantBool(m_transfers.Request(CTransfers::Download, invokeId)); });
}

HRESULT CDTMCoreImpl::CancelAction(const Text& invokeId, VariantBool* result)
{
    return AnswerFrame(SourceLocation(), result, [&] {
        m_transfers.Cancel(invokeId);
        return VARIANT_TRUE;
    });
}

HRESULT CDTMCoreImpl::ShowMessage(Fdt::MessageType type, const Text& title, const Text& message)
{
    Fdt::PressedButton answer{};
    return ShowMessageBox(type, title, message, Fdt::MessageButtons::Ok, Fdt::DefaultButton::Ok, &answer);
}

HRESULT CDTMCoreImpl::ShowMessageBox(Fdt::MessageType type, const Text& title, const Text& message,
                                     Fdt::MessageButtons buttons, Fdt::DefaultButton defaultButton,
                                     Fdt::PressedButton* answer)
{
    return Answer(SourceLocation(), answer, [&] {
        return CUserDialog(GetContainerServices()).ShowDialog(type, title, message, buttons, defaultButton);
    });
}

HRESULT CDTMCoreImpl::GetLayoutDescription(const Text& progId, DataSetCode dataSetCode, Text* layout)
{
    return Answer(SourceLocation(), layout,
                  [&] { return m_parameterAccess.GetLayoutDescription(progId, dataSetCode); });
}

HRESULT CDTMCoreImpl::GetViewLayoutDescription(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                               Text* layout)
{
    return Answer(SourceLocation(), layout,
                  [&] { return m_parameterAccess.GetViewLayoutDescription(progId, dataSetCode, viewId); });
}

HRESULT CDTMCoreImpl::GetViewDataByViewId(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                          Text* viewData)
{
    return Answer(SourceLocation(), viewData,
                  [&] { return m_parameterAccess.GetViewDataByViewId(progId, dataSetCode, viewId); });
}

HRESULT CDTMCoreImpl::GetViewData(DataSetCode dataSetCode, const Text& controls, Text* viewData)
{
    return Answer(SourceLocation(), viewData, [&] { return m_parameterAccess.GetViewData(dataSetCode, controls); });
}

HRESULT CDTMCoreImpl::GetParameterDescription(DataSetCode dataSetCode, std::int32_t parameterId,
                                              ParameterTypeClass* typeClass, Text* description)
{
    const SourceLocation location(u"CDTMCoreImpl::GetParameterDescription");
    const HRESULT answer =
        Answer(location, typeClass, [&] { return m_parameterAccess.GetParameterTypeClass(dataSetCode, parameterId); });
    if (Failed(answer))
        return answer;
    return Answer(location, description,
                  [&] { return m_parameterAccess.GetParameterDescription(dataSetCode, parameterId); });
}

HRESULT CDTMCoreImpl::SetParameterValue(DataSetCode dataSetCode, std::int32_t parameterId, const Text& value,
                                        Text* answer)
{
    Text unwanted;
    return Answer(SourceLocation(), answer ? answer : &unwanted,
                  [&] { return m_parameterAccess.SetParameterValue(dataSetCode, parameterId, value); });
}

HRESULT CDTMCoreImpl::RequestParameterRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                           VariantBool first, VariantBool* accepted)
{
    return AnswerWhether(SourceLocation(), accepted, [&] {
        return m_parameterAccess.RequestParameterRead(dataSetCode, requester, parameterId, IsTrue(first));
    });
}

HRESULT CDTMCoreImpl::RequestParameterWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                            VariantBool first, VariantBool* accepted)
{
    return AnswerWhether(SourceLocation(), accepted, [&] {
        return m_parameterAccess.RequestParameterWrite(dataSetCode, requester, parameterId, IsTrue(first));
    });
}

HRESULT CDTMCoreImpl::CancelParameterReads(const Text& requester, VariantBool all, VariantBool* done)
{
    return AnswerWhether(SourceLocation(), done, [&] {
        m_parameterAccess.CancelRequests(CommandRequest::Kind::ReadParameter, IsTrue(all) ? nullptr : &requester);
        return true;
    });
}

HRESULT CDTMCoreImpl::CancelParameterWrites(const Text& requester, VariantBool all, VariantBool* done)
{
    return AnswerWhether(SourceLocation(), done, [&] {
        m_parameterAccess.CancelRequests(CommandRequest::Kind::WriteParameter, IsTrue(all) ? nullptr : &requester);
        return true;
    });
}

HRESULT CDTMCoreImpl::ManageEditSession(DataSetCode dataSetCode, EditSessionAction action, const Text& text,
                                        VariantBool* result)
{
    if (m_isReleased)
        GetLogger().Log(LogLevel::LibraryTrace, GetStatus().GetTag(), SourceLocation(),
                        u"CDTMCoreImpl::_ManageEditSession - shutting down!!!");
    return AnswerWhether(SourceLocation(), result,
                         [&] { return m_parameterAccess.ManageEditSession(dataSetCode, action, text); });
}

HRESULT CDTMCoreImpl::GetFunctionId(const Text& functionCall, DataSetCode* dataSetCode)
{
    const DataSetCode former = dataSetCode ? *dataSetCode : DataSetCode::Unset;
    return Answer(SourceLocation(), dataSetCode,
                  [&] { return CParameterAccess::FindDataSetCode(functionCall).value_or(former); });
}

HRESULT CDTMCoreImpl::RunMethod(const Text& controlKey, const Text& methodName, VariantBool* started)
{
    return AnswerWhether(SourceLocation(), started, [&] { return StartMethod(controlKey, methodName); });
}

bool CDTMCoreImpl::StartMethod(const Text& controlKey, const Text& methodName)
{
    if (!m_reports.IsReadingParameters())
        return m_methodRuns.Start(controlKey, methodName);
    // It would begin minutes later, when nobody expects the valve to move.
    GetNotification().SignalError(GetLanguageText(TextKey{u"NO_METHOD_DURING_REPORT"}));
    return false;
}

HRESULT CDTMCoreImpl::CancelMethod(VariantBool* done)
{
    return AnswerWhether(SourceLocation(), done, [&] {
        m_methodRuns.Cancel();
        return true;
    });
}

HRESULT CDTMCoreImpl::SetMethodResponse(const Text& response, VariantBool* done)
{
    return AnswerWhether(SourceLocation(), done, [&] {
        m_worker->GetDevice().GetModel().GetOperations().SetMethodResponse(response);
        return true;
    });
}

HRESULT CDTMCoreImpl::GetObserveData(Text* data)
{
    return Answer(SourceLocation(), data,
                  [&] { return Text(m_worker->GetDevice().GetModel().GetObserveService().GetObserveUIParams()); });
}
