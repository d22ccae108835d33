#include "framework/ContainerServicesImpl.h"

#include "framework/ChannelDictionary.h"
#include "framework/DeviceType.h"
#include "framework/FrameInterfaces.h"
#include "framework/LogFailure.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/fdt/FdtActiveX.h"
#include "interfaces/fdt/FdtChannel.h"
#include "interfaces/fdt/FdtDialog.h"
#include "interfaces/fdt/FdtTopology.h"
#include "platform/text/Format.h"
#include "runtime/StaticData.h"
#include "runtime/StringUtilities.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <algorithm>

namespace {

std::vector<Text> ReadSystemTags(const Xml::Document& document)
{
    std::vector<Text> systemTags;
    for (const Xml::Node& systemTag : document.SelectNodes(u"//DtmSystemTag/@systemTag"))
        systemTags.emplace_back(systemTag.Value());
    return systemTags;
}

[[noreturn]] void ThrowFrameCallFailed(const SourceLocation& location, std::u16string_view call, HRESULT result)
{
    throw CBaseException(location, ErrorCode::FrameCallFailed, Format(u"IFdtTopology::%s hr=%d", call, result));
}

} // namespace

CContainerServicesImpl::CContainerServicesImpl(CFrameInterfaces& frame, const IDTMStatus& status,
                                               const ComPtr<CChannelDictionary>& channels)
    : m_frame(frame), m_status(status), m_channels(channels)
{
}

void CContainerServicesImpl::LogEntry(LogLevel level, const SourceLocation& location, std::u16string_view message,
                                      std::u16string_view details) const
{
    if (GetLogger().IsWritten(level))
        GetLogger().Log(level, m_status.GetTag(), location, message, details);
}

bool CContainerServicesImpl::OpenActiveXRequest(const Text& functionCall)
{
    return LogFailure(m_status, SourceLocation(u"CDTMBaseImpl::OpenActiveXRequest"), [&] {
        m_status.VerifyCondition(FrameCall::ActiveX);
        const auto activeX = m_frame.Get<IFdtActiveX>();
        VariantBool accepted = VARIANT_FALSE;
        return activeX &&
               Succeeded(activeX->OpenActiveXControlRequest(m_status.GetSystemTag(), functionCall, &accepted)) &&
               IsTrue(accepted);
    });
}

bool CContainerServicesImpl::CloseActiveXRequest(const Text& invokeId)
{
    const SourceLocation location(u"CDTMBaseImpl::CloseActiveXRequest");
    return LogFailure(m_status, location, [&] {
        m_status.VerifyCondition(FrameCall::ActiveX);
        const auto activeX = m_frame.Get<IFdtActiveX>();
        if (!activeX)
            return false;

        VariantBool accepted = VARIANT_FALSE;
        const HRESULT result = activeX->CloseActiveXControlRequest(invokeId, &accepted);
        const bool isAccepted = Succeeded(result) && IsTrue(accepted);
        if (!isAccepted)
            LogEntry(LogLevel::Warning, location, u"IFdtActiveX::CloseActiveXControlRequest failed!",
                     Format(u"%d", result));
        return isAccepted;
    });
}

bool CContainerServicesImpl::LockDataSet()
{
    return ChangeLock(SourceLocation(u"CDTMBaseImpl::LockDataSet"), FrameCall::LockDataSet, &IFdtContainer::LockDataSet,
                      u"DataSet was successfully locked", u"Cannot lock DTM dataset");
}

bool CContainerServicesImpl::UnlockDataSet()
{
    return ChangeLock(SourceLocation(u"CDTMBaseImpl::UnlockDataSet"), FrameCall::UnlockDataSet,
                      &IFdtContainer::UnlockDataSet, u"DataSet was successfully unlocked", u"UnlockDataSet failed!");
}

bool CContainerServicesImpl::ChangeLock(const SourceLocation& location, FrameCall call, LockMethod method,
                                        std::u16string_view success, std::u16string_view failure) const
{
    return LogFailure(m_status, location, [&] {
        m_status.VerifyCondition(call);
        const auto container = m_frame.GetFdtContainer();
        const Text systemTag = m_status.GetSystemTag();
        VariantBool accepted = VARIANT_FALSE;
        if (!container || Failed((container.Get()->*method)(systemTag, &accepted)) || !IsTrue(accepted)) {
            LogEntry(LogLevel::Warning, location, failure);
            return false;
        }
        LogEntry(LogLevel::LibraryTrace, location, success, systemTag);
        return true;
    });
}

ComPtr<IUnknown> CContainerServicesImpl::GetDTMForSystemTag(const Text& systemTag)
{
    const SourceLocation location(u"CDTMBaseImpl::GetDTMForSystemTag");
    LogEntry(LogLevel::LibraryTrace, location, {});
    try {
        m_status.VerifyCondition(FrameCall::Topology);
        const auto topology = m_frame.Get<IFdtTopology>();
        if (!topology)
            return nullptr;

        ComPtr<IUnknown> dtm;
        if (Failed(topology->GetDtmForSystemTag(systemTag, &dtm))) {
            LogEntry(LogLevel::Warning, location, u"SystemTag not found!");
            return nullptr;
        }
        ++m_borrowedDTMs;
        return dtm;
    } catch (...) {
        // The result tells the caller that there is no such instance. In some states, that is normal.
        return nullptr;
    }
}

bool CContainerServicesImpl::ReleaseDTMForSystemTag(const Text& systemTag)
{
    LogEntry(LogLevel::LibraryTrace, SourceLocation(u"CDTMBaseImpl::ReleaseDTMForSystemTag"), {});
    VariantBool released = VARIANT_FALSE;
    try {
        m_status.VerifyCondition(FrameCall::Topology);
        if (const auto topology = m_frame.Get<IFdtTopology>()) {
            if (Failed(topology->ReleaseDtmForSystemTag(systemTag, &released)))
                released = VARIANT_FALSE;
        }
    } catch (...) {
        // This is reported below, like any other refusal.
    }

    if (IsTrue(released))
        --m_borrowedDTMs;
    else
        LogEntry(LogLevel::Warning, SourceLocation(u"CDTMBaseImpl::"), u"ReleaseDTMForSystemTag failed!");
    return IsTrue(released);
}

bool CContainerServicesImpl::IsProtocolRequired(const Text& systemTag, std::u16string_view protocolId)
{
    const SourceLocation location(u"CDTMBaseImpl::IsProtocolRequired");
    const auto dtm = GetDTMForSystemTag(systemTag);
    if (!dtm)
        return false;

    const bool isRequired = LogFailure(m_status, location, [&] {
        const auto parameter = dtm.Query<IDtmParameter>();
        Text parameters;
        if (!parameter || Failed(parameter->GetParameters(u"FDT", &parameters)))
            return false;

        const std::u16string protocols = CDeviceType(parameters, &m_status).ExtractRequiredProtocols();
        LogEntry(LogLevel::LibraryTrace, location, u"Required protocols of the child DTM", protocols);
        const auto ids = GetXMLLoader().LoadFromString(protocols).SelectNodes(u"//fdt:BusCategory/@busCategory");
        return std::ranges::any_of(
            ids, [&](const Xml::Node& id) { return CStringUtilities::AreEqual(id.Value(), protocolId, true); });
    });
    ReleaseDTMForSystemTag(systemTag);
    return isRequired;
}

std::vector<Text> CContainerServicesImpl::GetLinkedDTMs(const Text& systemTag, const Text& channelPath)
{
    const SourceLocation location(u"CDTMBaseImpl::GetLinkedDTMs");
    return LogFailure(m_status, location, [&] {
        m_status.VerifyCondition(FrameCall::Topology);
        const auto topology = m_frame.Get<IFdtTopology>();
        if (!topology) {
            LogEntry(LogLevel::Warning, location, u"Container application does not suppoert IFdtTopology");
            return std::vector<Text>();
        }

        Text children;
        const HRESULT result = topology->GetChildNodes(systemTag, channelPath, &children);
        if (Failed(result)) {
            LogEntry(LogLevel::Warning, location, u"IFdtContainer::GetChildNodes failed!", Format(u"%d", result));
            return std::vector<Text>();
        }
        return ReadSystemTags(GetXMLLoader().LoadFromString(children, Validation::On, GetFdtCommonNamespaceManager()));
    });
}

Text CContainerServicesImpl::UserDialog(const Text& message)
{
    const SourceLocation location(u"CDTMBaseImpl::UserDialog");
    return LogFailure(m_status, location, [&] {
        m_status.VerifyCondition(FrameCall::Dialog);
        const auto dialog = m_frame.Get<IFdtDialog>();
        Text answer;
        if (dialog && Succeeded(dialog->UserDialog(m_status.GetSystemTag(), message, &answer)))
            return answer;
        LogEntry(LogLevel::Warning, location, u"UserDialog failed!");
        // What only informs the user reaches him all the same.
        const Xml::Document unseen = GetXMLLoader().LoadFromString(message);
        if (CXMLUtilities::GetNodeValue(unseen, u"//@messageButtons") == u"buttonsOk") {
            if (const auto events = m_frame.GetDtmEvents())
                events->OnErrorMessage(m_status.GetSystemTag(),
                                       CXMLUtilities::GetNodeValue(unseen, u"//TextLine/@fdt:string"));
        }
        return Text();
    });
}

ComPtr<IFdtContainer> CContainerServicesImpl::GetFdtContainer()
{
    return m_frame.GetFdtContainer();
}

/// Returns the frame's topology. Throws when the frame has none, or when the state of the instance doesn't allow it.
ComPtr<IFdtTopology> CContainerServicesImpl::RequireTopology(const SourceLocation& location) const
{
    m_status.VerifyCondition(FrameCall::Topology);
    auto topology = m_frame.Get<IFdtTopology>();
    if (!topology)
        throw CBaseException(location, ErrorCode::InterfaceNotSupported, u"IFdtTopology");
    return topology;
}

Text CContainerServicesImpl::FindChannelPath(const Text& channelId) const
{
    ComPtr<IUnknown> channel;
    if (Failed(m_channels->FindItem(channelId, &channel)) || !channel)
        throw CBaseException(SourceLocation(u"CDTMBaseImpl::FindChannelByName"), ErrorCode::ChannelNotFound);
    Text path;
    ThrowIfFailed(channel.Query<IFdtChannel>()->GetChannelPath(&path));
    return path;
}

std::vector<Text> CContainerServicesImpl::GetChildren(const Text& channelId)
{
    const SourceLocation location(u"CDTMBaseImpl::GetChildren");
    const auto topology = RequireTopology(location);
    Text children;
    const HRESULT result = topology->GetChildNodes(m_status.GetSystemTag(), FindChannelPath(channelId), &children);
    if (Failed(result))
        ThrowFrameCallFailed(location, u"GetChildren", result);

    return ReadSystemTags(GetXMLLoader().LoadFromString(children));
}

void CContainerServicesImpl::DeleteChild(const Text& channelId, const Text& childTag)
{
    const SourceLocation location(u"CDTMBaseImpl::DeleteChild");
    const auto topology = RequireTopology(location);
    VariantBool deleted = VARIANT_FALSE;
    const HRESULT result = topology->DeleteChild(childTag, FindChannelPath(channelId), &deleted);
    if (Failed(result) || !IsTrue(deleted))
        ThrowFrameCallFailed(location, u"DeleteChild", result);
}

Text CContainerServicesImpl::CreateChild(const Text& channelId, const Text& childDescription)
{
    const SourceLocation location(u"CDTMBaseImpl::CreateChild");
    const auto topology = RequireTopology(location);
    Text childTag;
    const HRESULT result = topology->CreateChild(childDescription, FindChannelPath(channelId), &childTag);
    if (Failed(result) || childTag.IsEmpty())
        ThrowFrameCallFailed(location, u"CreateChild", result);
    return childTag;
}
