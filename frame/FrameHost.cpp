#include "frame/FrameHost.h"

#include "frame/ServeUntil.h"
#include "interfaces/Proxies.h"
#include "platform/files/Paths.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"
#include "platform/xml/Document.h"
#include "runtime/FdtEnumerationTexts.h"

#include <algorithm>

namespace {

Text YesOrNo(VariantBool value)
{
    return IsTrue(value) ? u"yes" : u"no";
}

Text InstalledSchemas(Fdt::Version version)
{
    const std::u16string schemas =
        CombinePath(GetModuleDirectory(reinterpret_cast<const void*>(&InstalledSchemas)), u"schemas");
    return CombinePath(schemas, version == Fdt::Version::V1_2 ? u"1.2" : u"1.2.1");
}

} // namespace

FrameHost::FrameHost(Fdt::Version version) : schemaPath(InstalledSchemas(version))
{
    RegisterProxies();
    if (version == Fdt::Version::V1_2)
        missing = {IDtmEvents2::Iid, IDtmScanResultEvents::Iid, IDtmSingleDeviceDataAccessEvents::Iid};
}

HRESULT FrameHost::QueryInterface(const Guid& iid, void** object)
{
    if (std::ranges::find(missing, iid) == missing.end())
        return ComObject::QueryInterface(iid, object);
    *object = nullptr;
    return E_NOINTERFACE;
}

std::string FrameHost::WaitForCall(std::string_view beginning, std::size_t seen)
{
    do {
        for (; seen < calls.size(); ++seen) {
            if (calls[seen].starts_with(beginning))
                return calls[seen];
        }
    } while (ServeUntil([&] { return calls.size() > seen; }));
    return {};
}

HRESULT FrameHost::Note(std::string_view name, std::vector<Text> callArguments, VariantBool* answer)
{
    std::string call(name);
    for (std::string_view separator = "("; const Text& argument : callArguments) {
        call.append(separator).append(ToUtf8(argument));
        separator = ", ";
    }
    calls.push_back(call + ")");
    arguments = std::move(callArguments);

    // Call a copy, as the reaction may replace itself.
    if (const auto found = reactions.find(name); found != reactions.end())
        std::function<void()>(found->second)();
    if (answer) {
        const auto told = answers.find(name);
        *answer = told == answers.end() ? VARIANT_TRUE : told->second;
    }
    const auto result = results.find(name);
    return result == results.end() ? S_OK : result->second;
}

HRESULT FrameHost::GetXMLSchemaPath(Text* path)
{
    *path = schemaPath;
    return S_OK;
}

HRESULT FrameHost::LockDataSet(const Text& systemTag, VariantBool* locked)
{
    const HRESULT result = Note("LockDataSet", {systemTag}, locked);
    if (Succeeded(result) && IsTrue(*locked))
        *locked = ToVariantBool(m_locks.insert(systemTag.ToString()).second);
    return result;
}

HRESULT FrameHost::UnlockDataSet(const Text& systemTag, VariantBool* unlocked)
{
    const HRESULT result = Note("UnlockDataSet", {systemTag}, unlocked);
    if (Succeeded(result) && IsTrue(*unlocked))
        *unlocked = ToVariantBool(m_locks.erase(systemTag.ToString()) > 0);
    return result;
}

HRESULT FrameHost::SaveRequest(const Text& systemTag, VariantBool* accepted)
{
    return Note("SaveRequest", {systemTag}, accepted);
}

HRESULT FrameHost::OnApplicationClosed(const Text& invokeId)
{
    return Note("OnApplicationClosed", {invokeId});
}

HRESULT FrameHost::OnDownloadFinished(const Text& invokeId, VariantBool success)
{
    return Note("OnDownloadFinished", {invokeId, YesOrNo(success)});
}

HRESULT FrameHost::OnErrorMessage(const Text& systemTag, const Text& message)
{
    return Note("OnErrorMessage", {systemTag, message});
}

HRESULT FrameHost::OnFunctionChanged(const Text& systemTag)
{
    return Note("OnFunctionChanged", {systemTag});
}

HRESULT FrameHost::OnInvokedFunctionFinished(const Text& invokeId, VariantBool success)
{
    return Note("OnInvokedFunctionFinished", {invokeId, YesOrNo(success)});
}

HRESULT FrameHost::OnOnlineStateChanged(const Text& systemTag, VariantBool online)
{
    return Note("OnOnlineStateChanged", {systemTag, YesOrNo(online)});
}

HRESULT FrameHost::OnParameterChanged(const Text& systemTag, const Text& parameter)
{
    return Note("OnParameterChanged", {systemTag, parameter});
}

HRESULT FrameHost::OnPreparedToRelease(const Text& systemTag)
{
    m_locks.erase(systemTag.ToString());
    return Note("OnPreparedToRelease", {systemTag});
}

HRESULT FrameHost::OnPreparedToReleaseCommunication(const Text& systemTag)
{
    return Note("OnPreparedToReleaseCommunication", {systemTag});
}

HRESULT FrameHost::OnPrint(const Text& systemTag, const Text& functionCall)
{
    return Note("OnPrint", {systemTag, functionCall});
}

HRESULT FrameHost::OnProgress(const Text& systemTag, const Text& title, std::int32_t percent, VariantBool show)
{
    return Note("OnProgress", {systemTag, title, Format(u"%d", percent), YesOrNo(show)});
}

HRESULT FrameHost::OnScanResponse(const Text& invokeId, const Text& response)
{
    return Note("OnScanResponse", {invokeId, response});
}

HRESULT FrameHost::OnUploadFinished(const Text& invokeId, VariantBool success)
{
    return Note("OnUploadFinished", {invokeId, YesOrNo(success)});
}

HRESULT FrameHost::OnStateChanged(const Text& systemTag, const Text& transition)
{
    return Note("OnStateChanged", {systemTag, transition});
}

HRESULT FrameHost::OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VariantBool* accepted)
{
    return Note("OpenActiveXControlRequest", {systemTag, functionCall}, accepted);
}

HRESULT FrameHost::CloseActiveXControlRequest(const Text& invokeId, VariantBool* accepted)
{
    return Note("CloseActiveXControlRequest", {invokeId}, accepted);
}

HRESULT FrameHost::UserDialog(const Text& systemTag, const Text& message, Text* answer)
{
    const Xml::Document document = Xml::Parse(message).document;
    Xml::Node userMessage = document ? document.SelectSingleNode(u"//FDTUserMessage") : Xml::Node();
    if (!userMessage)
        return E_INVALIDARG;

    const HRESULT result = Note("UserDialog", {systemTag, message});
    std::u16string button(userMessage.GetAttribute(u"messageDefault"));
    if (!pressedButtons.empty()) {
        button = ButtonToString(pressedButtons.front());
        pressedButtons.pop_front();
    }
    userMessage.SetAttribute(u"resultMessage", button);
    *answer = document.ToXml();
    return result;
}

HRESULT FrameHost::GetChildNodes(const Text& systemTag, const Text& channelPath, Text* nodes)
{
    *nodes = children;
    return Note("GetChildNodes", {systemTag, channelPath});
}

HRESULT FrameHost::CreateChild(const Text& description, const Text& channelPath, Text* systemTag)
{
    *systemTag = u"CHILD";
    return Note("CreateChild", {description, channelPath});
}

HRESULT FrameHost::DeleteChild(const Text& systemTag, const Text& channelPath, VariantBool* deleted)
{
    return Note("DeleteChild", {systemTag, channelPath}, deleted);
}

HRESULT FrameHost::GetDtmForSystemTag(const Text& systemTag, ComPtr<IUnknown>* dtm)
{
    Note("GetDtmForSystemTag", {systemTag});
    const auto instance = instances.find(systemTag.View());
    if (instance == instances.end())
        return E_FAIL;
    *dtm = instance->second;
    return S_OK;
}

HRESULT FrameHost::ReleaseDtmForSystemTag(const Text& systemTag, VariantBool* released)
{
    return Note("ReleaseDtmForSystemTag", {systemTag}, released);
}

HRESULT FrameHost::OnStartTransaction(const Text& systemTag, VariantBool* accepted)
{
    return Note("OnStartTransaction", {systemTag}, accepted);
}

HRESULT FrameHost::OnAuditTrailEvent(const Text& systemTag, const Text& event)
{
    return Note("OnAuditTrailEvent", {systemTag, event});
}

HRESULT FrameHost::OnEndTransaction(const Text& systemTag, VariantBool* accepted)
{
    return Note("OnEndTransaction", {systemTag}, accepted);
}

HRESULT FrameHost::OnItemListResponse(const Text& invokeId, const Text& response)
{
    return Note("OnItemListResponse", {invokeId, response});
}

HRESULT FrameHost::OnReadResponse(const Text& invokeId, const Text& response)
{
    return Note("OnReadResponse", {invokeId, response});
}

HRESULT FrameHost::OnWriteResponse(const Text& invokeId, const Text& response)
{
    return Note("OnWriteResponse", {invokeId, response});
}
