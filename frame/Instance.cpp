#include "frame/Instance.h"

#include "interfaces/DTMBaseServices.h"
#include "interfaces/fdt/DtmInformation.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "platform/files/AtomicFile.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/FdtEnumerationTexts.h"
#include "runtime/StreamWrapper.h"

#include <utility>

namespace {

/// Makes a call that returns yes or no.
template <typename Call>
bool IsAgreed(const Call& call)
{
    VariantBool answer = VARIANT_FALSE;
    return Succeeded(call(&answer)) && IsTrue(answer);
}

} // namespace

Text MakeFunctionCall(std::int32_t functionId)
{
    return Format(u"<FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
                  u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\">"
                  u"<FDTFunctionCall func:functionId=\"%d\"/></FDT>",
                  functionId);
}

std::string GetImage(const ComPtr<IUnknown>& instance)
{
    const auto storage = instance.Query<IPersistStreamInit>();
    const ComPtr<IStream> image = CreateMemoryStream();
    if (!storage || storage->Save(image.Get(), false) != S_OK)
        return {};
    const std::uint32_t size = CStreamWrapper::GetDataSizeInBytes(image);
    ThrowIfFailed(image->Seek(0, IStream::Origin::Start, nullptr));
    std::string bytes(size, '\0');
    ThrowIfFailed(ReadExactly(*image.Get(), bytes.data(), size));
    return bytes;
}

void SaveToFile(const ComPtr<IUnknown>& instance, const std::filesystem::path& file)
{
    const std::string image = GetImage(instance);
    if (image.empty())
        throw CBaseException(u"The driver can't save the instance.", {});
    WriteFileAtomically(file, image);
    // Only now is it certain that the changes are saved. Those of a transfer that has ended meanwhile are not.
    if (GetImage(instance) == image)
        instance.Query<IPersistStreamInit>()->Save(CreateMemoryStream().Get(), true);
}

Instance::Instance(ComPtr<FrameHost> frame, ComPtr<IDtm> dtm, std::u16string_view systemTag)
    : m_frame(std::move(frame)), m_dtm(std::move(dtm)), m_systemTag(systemTag)
{
    m_frame->instances[m_systemTag.ToString()] = m_dtm;
}

Instance::~Instance()
{
    if (m_dtm)
        Release();
    m_frame->instances.erase(m_systemTag.ToString());
}

bool Instance::StartNew()
{
    return Get<IPersistStreamInit>()->InitNew() == S_OK && SetEnvironment();
}

bool Instance::Load(IStream& stream)
{
    return Get<IPersistStreamInit>()->Load(&stream) == S_OK && SetEnvironment();
}

void Instance::LoadFromFile(const std::filesystem::path& file)
{
    if (!Load(*OpenFileStream(PathText(file)).Get()))
        throw CBaseException(u"The file is damaged, or it holds no instance of this device.", PathText(file));
}

bool Instance::SetEnvironment()
{
    return IsAgreed([&](auto* answer) { return m_dtm->Environment(m_systemTag, m_frame.Get(), answer); });
}

std::vector<Text> Instance::GetDeviceTypes() const
{
    Text information;
    ThrowIfFailed(Get<IDtmInformation>()->GetInformation(&information));
    Xml::Document document = Xml::Parse(information).document;
    if (!document)
        return {};

    document.SetSelectionNamespaces(u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");
    std::vector<Text> deviceTypes;
    for (const Xml::Node& deviceType : document.SelectNodes(u"//fdt:DtmDeviceType"))
        deviceTypes.emplace_back(deviceType.ToXml());
    return deviceTypes;
}

bool Instance::SetDeviceType(const Text& deviceType)
{
    return IsAgreed([&](auto* answer) { return m_dtm->InitNew(deviceType, answer); });
}

bool Instance::Configure(Fdt::UserLevel userLevel)
{
    const std::u16string user = Format(u"<FDT xmlns=\"x-schema:FDTUserInformationSchema.xml\">"
                                       u"<FDTUserInformation userLevel=\"%s\"/></FDT>",
                                       UserLevelToString(userLevel));
    return IsAgreed([&](auto* answer) { return m_dtm->Config(user, answer); });
}

bool Instance::Connect(IFdtCommunication* channel)
{
    m_isConnected = IsAgreed([&](auto* answer) { return m_dtm->SetCommunication(channel, answer); });
    return m_isConnected;
}

bool Instance::Upload()
{
    const std::size_t seen = m_frame->calls.size();
    return BeginUpload() && AwaitTransfer("OnUploadFinished", seen);
}

bool Instance::Download()
{
    const std::size_t seen = m_frame->calls.size();
    return BeginDownload() && AwaitTransfer("OnDownloadFinished", seen);
}

bool Instance::BeginUpload()
{
    return Begin(&IDtmOnlineParameter::UploadRequest);
}

bool Instance::BeginDownload()
{
    return Begin(&IDtmOnlineParameter::DownloadRequest);
}

bool Instance::Begin(Transfer transfer)
{
    const auto parameters = Get<IDtmOnlineParameter>();
    m_transfer = NextInvokeId();
    if (!IsAgreed([&](auto* answer) { return (parameters.Get()->*transfer)(m_transfer, {}, answer); }))
        m_transfer = {};
    return IsTransferring();
}

bool Instance::AwaitTransfer(std::string_view endEvent, std::size_t seen)
{
    const Text invokeId = m_transfer;
    const std::string end = WaitForEnd(endEvent, invokeId, seen);
    if (end.empty())
        CancelTransfer();
    OnTransferFinished(invokeId);
    return end.ends_with("yes)");
}

void Instance::OnTransferFinished(const Text& invokeId)
{
    if (invokeId == m_transfer)
        m_transfer = {};
}

void Instance::CancelTransfer()
{
    VariantBool isDone = VARIANT_FALSE;
    Get<IDtmOnlineParameter>()->CancelAction(std::exchange(m_transfer, {}), &isDone);
}

Text Instance::NextInvokeId()
{
    return Format(u"%s.%d", m_systemTag, ++m_lastInvokeId);
}

std::string Instance::WaitForEnd(std::string_view endEvent, const Text& invokeId, std::size_t seen)
{
    return m_frame->WaitForCall(std::string(endEvent) + "(" + ToUtf8(invokeId) + ",", seen);
}

bool Instance::CallFunction(std::int32_t functionId)
{
    const std::size_t seen = m_frame->calls.size();
    const Text invokeId = BeginFunction(functionId);
    return !invokeId.IsEmpty() && WaitForEnd("OnInvokedFunctionFinished", invokeId, seen).ends_with("yes)");
}

Text Instance::BeginFunction(std::int32_t functionId)
{
    GetFunctions(); // An instance runs only what it has shown as enabled.
    const Text invokeId = NextInvokeId();
    const bool isAccepted = IsAgreed(
        [&](auto* answer) { return m_dtm->InvokeFunctionRequest(invokeId, MakeFunctionCall(functionId), answer); });
    return isAccepted ? invokeId : Text();
}

bool Instance::Disconnect()
{
    const std::size_t seen = m_frame->calls.size();
    if (!IsAgreed([&](auto* answer) { return m_dtm->PrepareToReleaseCommunication(answer); }) ||
        m_frame->WaitForCall("OnPreparedToReleaseCommunication(" + ToUtf8(m_systemTag) + ")", seen).empty() ||
        !IsAgreed([&](auto* answer) { return m_dtm->ReleaseCommunication(answer); }))
        return false;
    m_isConnected = false;
    m_transfer = {};
    return true;
}

std::vector<DeviceFunction> Instance::GetFunctions() const
{
    Text functions;
    ThrowIfFailed(m_dtm->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions));
    std::vector<DeviceFunction> found;
    const Xml::Document document = Xml::Parse(functions).document;
    for (const Xml::Node& status : document.SelectNodes(u"//Status")) {
        const Xml::Node function = status.Parent();
        if (status.GetAttribute(u"hidden") != u"1")
            found.push_back({.id = ParseNumber<std::int32_t>(function.GetAttribute(u"functionId")).value,
                             .name = function.GetAttribute(u"fdt:name"),
                             .isEnabled = status.GetAttribute(u"enabled") == u"1",
                             .hasUserInterface = function.GetAttribute(u"hasGUI") != u"0"});
    }
    return found;
}

Text Instance::GetParameters() const
{
    Text parameters;
    ThrowIfFailed(Get<IDtmParameter>()->GetParameters({}, &parameters));
    return parameters;
}

Fdt::DataSetState Instance::GetDataSetState() const
{
    Text information;
    ThrowIfFailed(Get<IDTMBaseServices>()->GetDTMInfo(&information));
    return StringToDataSetState(Xml::Parse(information).document.DocumentElement().GetAttribute(u"dataSetState"));
}

bool Instance::IsDirty() const
{
    return Get<IPersistStreamInit>()->IsDirty() == S_OK;
}

bool Instance::Save(IStream& stream) const
{
    return Get<IPersistStreamInit>()->Save(&stream, true) == S_OK;
}

bool Instance::Release()
{
    const std::size_t seen = m_frame->calls.size();
    const bool isReleased = (!m_isConnected || Disconnect()) &&
                            IsAgreed([&](auto* answer) { return m_dtm->PrepareToRelease(answer); }) &&
                            !m_frame->WaitForCall("OnPreparedToRelease(" + ToUtf8(m_systemTag) + ")", seen).empty();
    if (isReleased) {
        m_frame->instances.erase(m_systemTag.ToString());
        m_dtm = nullptr;
    }
    return isReleased;
}
