#include "framework/DTMBase.h"

#include "framework/DTMInformationDocument.h"
#include "framework/DataSetLock.h"
#include "framework/LogFailure.h"
#include "framework/XMLTagFilter.h"
#include "platform/com/SharedObject.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/InvokeDecoupler.h"
#include "runtime/LanguageSupport.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

#include <optional>

namespace {

/// Tells the frame on another thread that it may release the instance, so that the call in which it asked can return.
void SignalPreparedToReleaseLater(const SharedObject& dtmEvents, const Text& systemTag)
{
    const bool isStarted = CInvokeDecoupler::StartDecoupledThread(
        [dtmEvents, systemTag] { dtmEvents.Get<IDtmEvents>()->OnPreparedToRelease(systemTag); });
    if (!isStarted) {
        throw CBaseException(SourceLocation(u"CDTMBase::RunPreparedToReleaseStrategyThread"),
                             ErrorCode::ThreadNotCreated);
    }
}

} // namespace

CDTMBase::CDTMBase() : m_impl(std::make_shared<CDTMBaseImpl>(*this)) {}

CDTMBase::~CDTMBase()
{
    Terminate();
    Trace(SourceLocation());
}

bool CDTMBase::Initialize()
{
    const SourceLocation location(u"CDTMBase::Initialize");
    const bool isUsable = LogFailure(GetStatus(), location, [&] {
        Callback_InitializeLogging();
        m_impl->Initialize(OnCreateChannelCollection());
        return true;
    });
    if (!isUsable) {
        Terminate();
        Trace(location);
        return false;
    }

    LogFailure(GetStatus(), location, [&] {
        const Text current = GetLanguageSupport().GetLanguage();
        const Text language = current.IsEmpty() ? Text(u"1033") : current;
        Callback_SetLanguage(language);
        m_impl->GetStatus().SetLanguage(language);
    });
    Trace(location);
    return true;
}

void CDTMBase::Terminate() noexcept
{
    const SourceLocation location;
    LogFailure(GetStatus(), location, [&] {
        Trace(location);
        m_impl->Terminate();
    });
}

void CDTMBase::Trace(const SourceLocation& location, std::u16string_view message, std::u16string_view details) const
{
    if (GetLogger().IsWritten(LogLevel::LibraryTrace))
        GetLogger().Log(LogLevel::LibraryTrace, m_impl->GetStatus().GetTag(), location, message, details);
}

/// Lets the work fill in the result of a call. When the work fails, the result is empty or incomplete.
template <typename Value, typename Work>
HRESULT CDTMBase::Answer(const SourceLocation& location, Value* result, const Work& work)
{
    Trace(location);
    if (!result)
        return E_POINTER;
    Value value{};
    LogFailure(GetStatus(), location, [&] { work(value); });
    *result = std::move(value);
    return S_OK;
}

/// Returns whether the instance has done what it was asked for.
template <typename Work>
HRESULT CDTMBase::AnswerWhether(const SourceLocation& location, VariantBool* result, const Work& work)
{
    return Answer(location, result, [&](VariantBool& value) { value = ToVariantBool(work()); });
}

/// Returns E_FAIL when the work fails.
template <typename Work>
HRESULT CDTMBase::AnswerResult(const SourceLocation& location, const Work& work)
{
    Trace(location);
    const bool isDone = LogFailure(GetStatus(), location, [&] {
        work();
        return true;
    });
    return isDone ? S_OK : E_FAIL;
}

/// Serves calls of the user interfaces, which need to know what went wrong: sets the error information and returns its
/// number.
template <typename Work>
HRESULT CDTMBase::AnswerWithError(const SourceLocation& location, const Work& work)
{
    try {
        work();
        return S_OK;
    } catch (...) {
        const CBaseException error = CaptureCurrentException(location);
        GetLogger().Log(LogLevel::Error, GetStatus().GetTag(), error.GetTrace(), error.GetErrorText(),
                        error.GetDetails());
        return error.SetErrorInfo({}, {});
    }
}

/// Checks the document against the frame's schemas. Removes what a frame of version 1.2 doesn't know.
void CDTMBase::FitToFrame(Text& document, Filter filter, const SourceLocation& location)
{
    CXMLLoader& loader = GetXMLLoader();
    try {
        loader.Validate({}, document, Validation::On);
        return;
    } catch (const CBaseException&) {
        // The schemas of version 1.2 are expected to refuse it.
    }
    if (GetStatus().GetFdtVersion() == Fdt::Version::V1_2)
        document = (CXMLTagFilter(GetStatus().GetTag()).*filter)(document);
    loader.Validate(location.ToString(), document, Validation::On);
}

void CDTMBase::RefuseWhenBusy(const SourceLocation& location)
{
    if (GetStatus().IsBusy())
        throw CBaseException(location, ErrorCode::DtmIsBusy);
}

void CDTMBase::PublishDataSet()
{
    const CDataSetLock lock(GetPersistenceManager());
    if (lock) {
        LogFailure(GetStatus(), SourceLocation(u"CDTMBase::LockPublishUnlockSequence"),
                   [&] { GetPersistenceManager().Publish(); });
    }
}

// The life of an instance. (The log marks the calls of the frame and the user interfaces with an underscore.)

HRESULT CDTMBase::Environment(const Text& systemTag, IFdtContainer* container, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_Environment"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::Environment);
        m_impl->GetStatus().SetSystemTag(systemTag);
        m_impl->GetFrameInterfaces().SetFdtContainer(container);
        const Text schemaPath = m_impl->GetFrameInterfaces().GetSchemaPath();
        if (!schemaPath.IsEmpty())
            GetXMLLoader().AddSchemasFromFolder(schemaPath, true);

        const bool isNew = GetStatus().GetState() == DtmState::NewCreated;
        if (!isNew)
            RepairDeviceType();
        GetStatus().SetState(isNew ? DtmState::NewEnabled : DtmState::Running);
        return true;
    });
}

/// The frame would refuse every document with a damaged description. Only its schemas tell whether a stored one is.
void CDTMBase::RepairDeviceType()
{
    const SourceLocation location(u"CDTMBase::RepairDeviceType");
    try {
        Text document = Format(u"<FDT>%s</FDT>", GetDeviceType().WriteToXML());
        FitToFrame(document, &CXMLTagFilter::FilterParameterDocument, location);
    } catch (...) {
        LogCurrentException(GetStatus().GetTag(), location);
        Callback_RenewDeviceType(GetDeviceType());
    }
}

HRESULT CDTMBase::InitNew(const Text& deviceTypeXml, VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_InitNew");
    return AnswerWhether(location, result, [&] {
        GetStatus().VerifyCondition(FdtCall::InitNew);
        const CDeviceType deviceType(deviceTypeXml, &GetStatus());
        if (!Callback_IsDeviceTypeSupported(deviceType)) {
            SignalErrorText(ErrorCode::DeviceTypeNotSupported);
            GetLogger().Log(LogLevel::Error, GetStatus().GetTag(), location, u"Device type was not accepted!",
                            deviceTypeXml);
            return false;
        }

        Callback_InitNew(deviceType);
        Trace(SourceLocation(u"CDTMBaseImpl::SetDeviceType"));
        GetDeviceType() = deviceType;
        GetStatus().SetState(DtmState::Running);
        GetPersistenceManager().Publish(CPersistenceManager::Serialise::Always, CPersistenceManager::SaveRequest::None);
        return true;
    });
}

HRESULT CDTMBase::Config(const Text& userInformation, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_Config"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::Config);
        GetUserInfo().LoadFromXML(userInformation);
        GetStatus().SetState(DtmState::Configured);
        return true;
    });
}

HRESULT CDTMBase::SetCommunication(IFdtCommunication* communication, VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_SetCommunication");
    return AnswerWhether(location, result, [&] {
        GetStatus().VerifyCondition(FdtCall::SetCommunication);
        m_impl->GetFrameInterfaces().SetFdtCommunication(communication);
        GetStatus().SetState(DtmState::CommunicationSet);
        if (LogFailure(GetStatus(), location, [&] { return Callback_SetCommunication(); }))
            return true;

        m_impl->GetFrameInterfaces().SetFdtCommunication(nullptr);
        GetStatus().SetState(DtmState::Configured);
        return false;
    });
}

HRESULT CDTMBase::PrepareToReleaseCommunication(VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_PrepareToReleaseCommunication");
    return AnswerWhether(location, result, [&] {
        GetStatus().VerifyCondition(FdtCall::PrepareToReleaseCommunication);
        RefuseWhenBusy(location);
        const CommunicationRelease release = Callback_PrepareToReleaseCommunication();
        if (release == CommunicationRelease::Done)
            GetNotification().SignalPreparedToReleaseCommunication();
        return release != CommunicationRelease::Refused;
    });
}

HRESULT CDTMBase::ReleaseCommunication(VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_ReleaseCommunication"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::ReleaseCommunication);
        if (!Callback_ReleaseCommunication())
            return false;
        m_impl->GetFrameInterfaces().SetFdtCommunication(nullptr);
        GetStatus().SetState(DtmState::Configured);
        return true;
    });
}

HRESULT CDTMBase::PrepareToDelete(VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_PrepareToDelete");
    return AnswerWhether(location, result, [&] {
        GetStatus().VerifyCondition(FdtCall::PrepareToDelete);
        RefuseWhenBusy(location);
        if (!Callback_PrepareToDelete())
            return false;
        if (GetUIManager().HasOpenControls())
            throw CBaseException(location, ErrorCode::HasOpenViews);
        GetStatus().SetState(DtmState::Destroyed);
        return true;
    });
}

HRESULT CDTMBase::PrepareToRelease(VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_PrepareToRelease");
    return AnswerWhether(location, result, [&] {
        if (m_impl->IsTerminated())
            return true;
        GetStatus().VerifyCondition(FdtCall::PrepareToRelease);
        RefuseWhenBusy(location);
        if (!Callback_PrepareToRelease())
            return false;

        // User interfaces need the complete instance to close, and can't be opened again afterwards.
        GetUIManager().Shutdown();
        LogFailure(GetStatus(), location, [&] { Callback_Release(); });
        if (GetStatus().GetState() == DtmState::Configured)
            PublishDataSet();
        GetPersistenceManager().ReturnLock();
        // Calls of the frame were served meanwhile, and one of them may have released the instance already.
        if (m_impl->IsTerminated())
            return true;

        GetStatus().SetState(DtmState::Zombie);
        Trace(location, u"DTM is in zombie state");
        CompleteRelease();
        return true;
    });
}

void CDTMBase::CompleteRelease()
{
    const auto container = GetInterfaceAccess().GetFdtContainer();
    const Text systemTag = GetStatus().GetSystemTag();
    Terminate();
    const auto events = container.Query<IDtmEvents>();
    if (!events) {
        throw CBaseException(SourceLocation(u"CDTMBase::RunPreparedToReleaseStrategyThread"), ErrorCode::CaughtComError,
                             Format(u"%d", E_NOINTERFACE));
    }
    switch (m_releaseStrategy) {
    case ReleaseStrategy::AtOnce:
        events->OnPreparedToRelease(systemTag); // The instance may be gone now.
        return;
    case ReleaseStrategy::ByMessage:
        Threading::Apartment::Current()->Post([events, systemTag] { events->OnPreparedToRelease(systemTag); });
        return;
    case ReleaseStrategy::OnThread:
        SignalPreparedToReleaseLater(SharedObject(events.Get()), systemTag);
    }
}

// Language, functions and dialogs

HRESULT CDTMBase::SetLanguage(std::int32_t languageId, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_SetLanguage"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::SetLanguage);
        const Text language = CConversions::long_to_string(languageId);
        if (language == GetStatus().GetLanguage())
            return true;
        Callback_SetLanguage(language);
        m_impl->GetStatus().SetLanguage(language);
        GetNotification().SignalFunctionChanged();
        return true;
    });
}

HRESULT CDTMBase::GetFunctions(const Text& operationPhase, Text* functions)
{
    const SourceLocation location(u"CDTMBase::_GetFunctions");
    return Answer(location, functions, [&](Text& document) {
        GetStatus().VerifyCondition(FdtCall::GetFunctions);
        document = GetFunctionManager().GetXML(operationPhase);
        FitToFrame(document, &CXMLTagFilter::FilterFunctionsDocument, location);
    });
}

HRESULT CDTMBase::InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_InvokeFunctionRequest"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::InvokeFunctionRequest);
        GetFunctionManager().ExecuteFunction(invokeId, functionCall);
        return true;
    });
}

HRESULT CDTMBase::PrivateDialogEnabled(VariantBool enabled, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_PrivateDialogEnabled"), result, [&] {
        GetStatus().VerifyCondition(FdtCall::PrivateDialogEnabled);
        GetStatus().SetPrivateDialogEnabled(IsTrue(enabled));
        return true;
    });
}

// Storing and loading

HRESULT CDTMBase::GetClassID(Guid* classId)
{
    if (!classId)
        return E_POINTER;
    return AnswerResult(SourceLocation(u"CDTMBase::_GetClassID"), [&] { *classId = Callback_GetClassID(); });
}

HRESULT CDTMBase::IsDirty()
{
    const SourceLocation location(u"CDTMBase::_IsDirty");
    Trace(location);
    return LogFailure(GetStatus(), location, [&] { return GetPersistenceManager().IsDirty(); }) ? S_OK : S_FALSE;
}

/// The state machine would allow a released instance to start again, but everything it needs is gone.
void CDTMBase::RefuseWhenReleased(const SourceLocation& location) const
{
    if (m_impl->IsTerminated())
        throw CBaseException(location, ErrorCode::NotInitialized);
}

HRESULT CDTMBase::Load(IStream* stream)
{
    if (!stream)
        return E_POINTER;
    const SourceLocation location(u"CDTMBase::_Load");
    return AnswerResult(location, [&] {
        RefuseWhenReleased(location);
        GetStatus().VerifyCondition(FdtCall::PersistLoad);
        GetPersistenceManager().Load(*stream);
        GetStatus().SetState(DtmState::ExistingCreated);
    });
}

HRESULT CDTMBase::Save(IStream* stream, bool clearDirty)
{
    if (!stream)
        return E_POINTER;
    return AnswerResult(SourceLocation(u"CDTMBase::_Save"), [&] {
        // A frame that was asked to save before the release may do so afterwards.
        if (!m_impl->IsTerminated())
            GetStatus().VerifyCondition(FdtCall::PersistSave);
        GetPersistenceManager().Save(*stream, clearDirty);
    });
}

HRESULT CDTMBase::GetSizeMax(std::uint64_t* size)
{
    if (!size)
        return E_POINTER;
    *size = 0;
    return AnswerResult(SourceLocation(u"CDTMBase::_GetSizeMax"),
                        [&] { *size = GetPersistenceManager().GetSizeMax(); });
}

HRESULT CDTMBase::InitNew()
{
    const SourceLocation location(u"CDTMBase::_InitNew (IPersistInit)");
    return AnswerResult(location, [&] {
        RefuseWhenReleased(location);
        GetStatus().VerifyCondition(FdtCall::PersistInitNew);
        GetStatus().SetState(DtmState::NewCreated);
    });
}

// Parameters, channels and user interfaces

HRESULT CDTMBase::GetParameters(const Text&, Text* parameters)
{
    const SourceLocation location(u"CDTMBase::_GetParameters");
    const HRESULT result = Answer(location, parameters, [&](Text& document) {
        GetStatus().VerifyCondition(FdtCall::Parameter);
        GetParameterDocument().FillTemplate(
            {GetStatus(), GetPersistenceManager(), GetDeviceType(), GetChannels(), *this});
        document = GetParameterDocument().GetXML();
        FitToFrame(document, &CXMLTagFilter::FilterParameterDocument, location);
    });
    if (parameters)
        Trace(location, u"Returned parameter document", *parameters);
    return result;
}

HRESULT CDTMBase::SetParameters(const Text&, const Text& parameters, VariantBool* result)
{
    const SourceLocation location(u"CDTMBase::_SetParameters");
    Trace(location, parameters);
    if (!result)
        return E_POINTER;
    *result = VARIANT_FALSE;

    std::optional<CDataSetLock> lock;
    try {
        GetStatus().VerifyCondition(FdtCall::Parameter);
        if (GetUserInfo().GetUserLevel() == Fdt::UserLevel::Observer)
            throw CBaseException(location, ErrorCode::NoPermission);
        CDTMParameterDocument document;
        document.LoadXML(parameters);

        lock.emplace(GetPersistenceManager());
        if (!*lock)
            return S_OK;
        CXMLLoader& loader = GetXMLLoader();
        loader.CheckNamespace(loader.LoadFromString(parameters, Validation::On, GetFdtCommonNamespaceManager()),
                              u"x-schema:DTMParameterSchema.xml");
        const bool hasChanged = Callback_SetParameterDocument(document);
        *result = VARIANT_TRUE;
        if (hasChanged) {
            GetStatus().SetDataSetState(Fdt::DataSetState::ValidModified);
            GetPersistenceManager().Publish();
        }
    } catch (...) {
        const CBaseException error = CaptureCurrentException(location);
        GetNotification().SignalError(error.GetErrorText());
        SignalErrorText(ErrorCode::ParametersNotAccepted);
        GetLogger().Log(LogLevel::Error, GetStatus().GetTag(), error.GetTrace(), error.GetErrorText(),
                        error.GetDetails());
    }
    return S_OK;
}

void CDTMBase::SignalErrorText(ErrorCode code)
{
    GetNotification().SignalError(CBaseException(code).GetErrorText());
}

HRESULT CDTMBase::GetChannels(ComPtr<IFdtChannelCollection>* channels)
{
    return Answer(SourceLocation(u"CDTMBase::_GetChannels"), channels, [&](auto& collection) {
        GetStatus().VerifyCondition(FdtCall::Channel);
        collection = &GetChannels();
    });
}

HRESULT CDTMBase::GetActiveXGuid(const Text& functionCall, Text* classId)
{
    return Answer(SourceLocation(u"CDTMBase::_GetActiveXGuid"), classId, [&](Text& answer) {
        GetStatus().VerifyCondition(FdtCall::ActiveXInformation);
        answer = GetFunctionManager().FindActiveXClassId(functionCall);
    });
}

HRESULT CDTMBase::GetActiveXProgId(const Text& functionCall, Text* progId)
{
    return Answer(SourceLocation(u"CDTMBase::_GetActiveXProgId"), progId, [&](Text& answer) {
        GetStatus().VerifyCondition(FdtCall::ActiveXInformation);
        answer = GetFunctionManager().FindActiveXProgId(functionCall);
    });
}

// Information

Text CDTMBase::BuildInformationXml()
{
    const Text information = Callback_GetInformation();
    if (!information.IsEmpty())
        return information;
    CDTMInformationDocument document(GetStatus());
    Callback_FillInformationDocument(document);
    return document.GetXML();
}

HRESULT CDTMBase::GetInformation(Text* information)
{
    const SourceLocation location(u"CDTMBase::_GetInformation");
    const HRESULT result = Answer(location, information, [&](Text& document) {
        GetStatus().VerifyCondition(FdtCall::Information);
        document = BuildInformationXml();
        FitToFrame(document, &CXMLTagFilter::FilterInformationDocument, location);
    });
    if (information)
        Trace(location, u"Returned information XML", *information);
    return result;
}

HRESULT CDTMBase::GetDeviceIdentificationInformation(const Text& deviceTypeXml, const Text& protocolId,
                                                     Text* information)
{
    return Answer(SourceLocation(u"CDTMBase::_GetDeviceIdentificationInformation"), information, [&](Text& answer) {
        GetStatus().VerifyCondition(FdtCall::Information2);
        const CDeviceType deviceType(deviceTypeXml, &GetStatus());
        if (!deviceType.HasProtocol(protocolId)) {
            SignalErrorText(ErrorCode::ProtocolNotSupported);
            return;
        }
        if (!Callback_IsDeviceTypeSupported(deviceType)) {
            SignalErrorText(ErrorCode::DeviceTypeNotSupported);
            return;
        }
        answer = Callback_GetDeviceIdentificationInformation(deviceType, protocolId);
        if (!FileExists(CombinePath(m_impl->GetFrameInterfaces().GetSchemaPath(), protocolId)))
            SignalErrorText(ErrorCode::ProtocolSchemaNotFound);
    });
}

// Events of the frame, which ignores their results

HRESULT CDTMBase::OnChildParameterChanged(const Text& systemTag)
{
    AnswerResult(SourceLocation(u"CDTMBase::_OnChildParameterChanged"),
                 [&] { Callback_OnChildParameterChanged(systemTag); });
    return S_OK;
}

HRESULT CDTMBase::OnParameterChanged(const Text&, const Text&)
{
    Trace(SourceLocation(u"CDTMBase::_OnParameterChanged"));
    return S_OK;
}

HRESULT CDTMBase::OnLockDataSet(const Text&, const Text&)
{
    AnswerResult(SourceLocation(u"CDTMBase::_OnLockDataSet"), [&] { GetPersistenceManager().SetDataSetLocked(true); });
    return S_OK;
}

HRESULT CDTMBase::OnUnlockDataSet(const Text&, const Text&, VariantBool* result)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_OnUnlockDataSet"), result, [&] {
        GetPersistenceManager().SetDataSetLocked(false);
        return false;
    });
}

// Services for the user interfaces

HRESULT CDTMBase::CloseRequest(const Text& invokeId)
{
    AnswerResult(SourceLocation(u"CDTMBase::_CloseRequest"), [&] {
        if (m_releaseStrategy == ReleaseStrategy::ByMessage)
            Threading::Apartment::Current()->Post(
                [impl = m_impl, invokeId] { impl->GetContainerServices().CloseActiveXRequest(invokeId); });
        else
            GetUIManager().CloseActiveXRequest(invokeId);
    });
    return S_OK;
}

HRESULT CDTMBase::GetText(const Text& key, Text* text)
{
    if (!text)
        return E_POINTER;
    *text = GetLanguageText(key);
    return S_OK;
}

HRESULT CDTMBase::LockDataSet(VariantBool* locked)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_LockDataSet"), locked,
                         [&] { return GetPersistenceManager().LockDataSet(); });
}

HRESULT CDTMBase::UnlockDataSet(VariantBool* unlocked)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_UnlockDataSet"), unlocked, [&] {
        GetPersistenceManager().UnlockDataSet();
        return true;
    });
}

HRESULT CDTMBase::GetVersionInfo(Text* versionInformation)
{
    return Answer(SourceLocation(u"CDTMBase::_GetVersionInfo"), versionInformation,
                  [&](Text& answer) { answer = Callback_GetVersionInfo(); });
}

HRESULT CDTMBase::GetDTMInfo(Text* information)
{
    const SourceLocation location(u"CDTMBase::_GetDTMInfo");
    Trace(location);
    if (!information)
        return E_POINTER;

    *information = u"<DTMInfo/>";
    return AnswerWithError(location, [&] {
        const IDTMStatus& status = GetStatus();
        const Xml::Document document = GetXMLLoader().LoadFromString(*information);
        Xml::Node root = document.DocumentElement();
        root.SetAttribute(u"state", StateName(status.GetState()));
        root.SetAttribute(u"dataSetState", DataSetStateToString(status.GetDataSetState()));
        root.SetAttribute(u"tag", status.GetTag());
        root.SetAttribute(u"deviceDescription", GetDeviceDescription());
        root.SetAttribute(u"name", GetDeviceType().GetVerInfo_Name());
        root.SetAttribute(u"userLevel", UserLevelToString(GetUserInfo().GetUserLevel()));
        root.SetAttribute(u"isPrivateDialogEnabled", CConversions::bool_to_string(status.IsPrivateDialogEnabled()));
        root.SetAttribute(u"modifiedInDevice", CConversions::bool_to_string(status.IsModifiedInDevice()));
        *information = document.ToXml();
    });
}

HRESULT CDTMBase::GetProperty(const Text& name, Variant* value)
{
    if (!value)
        return E_POINTER;
    return AnswerWithError(SourceLocation(u"CDTMBase::_GetItem"), [&] { *value = Callback_GetItem(name); });
}

HRESULT CDTMBase::SetProperty(const Text& name, const Variant& value, VariantBool* accepted)
{
    if (!accepted)
        return E_POINTER;
    *accepted = VARIANT_FALSE;
    return AnswerWithError(SourceLocation(u"CDTMBase::_SetItem"),
                           [&] { *accepted = ToVariantBool(Callback_SetItem(name, value)); });
}

HRESULT CDTMBase::RegisterActiveXControl(const Text& key, const Text& invokeId, IDtmActiveXControl* control,
                                         VariantBool lockDataSet, VariantBool* registered)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_RegisterActiveXControl"), registered, [&] {
        GetUIManager().RegisterControl(key, invokeId, control);
        return !IsTrue(lockDataSet) || GetPersistenceManager().LockDataSet();
    });
}

HRESULT CDTMBase::UnregisterActiveXControl(const Text& invokeId, VariantBool unlockDataSet, VariantBool* done)
{
    return AnswerWhether(SourceLocation(u"CDTMBase::_UnregisterActiveXControl"), done, [&] {
        GetUIManager().UnregisterControl(invokeId);
        if (IsTrue(unlockDataSet))
            GetPersistenceManager().UnlockDataSet();
        return true;
    });
}
