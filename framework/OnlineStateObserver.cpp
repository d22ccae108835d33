#include "framework/OnlineStateObserver.h"

#include "framework/DTMStateMachine.h"
#include "framework/LogFailure.h"
#include "platform/text/Format.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"
#include "runtime/XMLUtilities.h"

#include <optional>

namespace {

std::u16string_view TransitionName(DtmState state)
{
    switch (state) {
    case DtmState::GoingOffline:
        return u"goingOffline";
    case DtmState::Online:
        return u"online";
    case DtmState::GoingOnline:
        return u"goingOnline";
    case DtmState::CommunicationSet:
        return u"communicationSet";
    default:
        return {};
    }
}

/// Returns whether the instance has gone online or offline, or nothing for the many transitions that a frame of version
/// 1.2 isn't told about.
std::optional<bool> GetOnlineChange(DtmState from, DtmState to)
{
    if (from == DtmState::GoingOnline && to == DtmState::Online)
        return true;
    if ((from == DtmState::GoingOffline || from == DtmState::Online) && to == DtmState::CommunicationSet)
        return false;
    return std::nullopt;
}

constexpr std::u16string_view transitionTemplate =
    u"<FDT xmlns='x-schema:DTMStateSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\t<DtmStateTransition>"
    u"\t\t<PreviousState fdt:dtmStateMachine='' />\t\t<CurrentState fdt:dtmStateMachine='' /></DtmStateTransition>"
    u"</FDT>";

} // namespace

COnlineStateObserver::COnlineStateObserver(const IDTMStatus& status, IFdtInterfaceAccess& frame,
                                           IControlNotifier& controls)
    : m_status(status), m_frame(frame), m_controls(controls)
{
}

void COnlineStateObserver::OnStateChanged(DtmState from, DtmState to, const Text& note)
{
    // The state may change again while the frame is called.
    const bool isAborted = to == DtmState::CommunicationSet && !note.IsEmpty();
    m_controls.NotifyAllControls(UpdateCode::StatusChanged,
                                 Format(u"<DTMInfo state='%s' />", isAborted ? u"Aborted" : StateName(to)));
    if (from != DtmState::Configured && to != DtmState::Configured) {
        if (m_status.GetFdtVersion() == Fdt::Version::V1_2)
            UseIDtmEvents(from, to);
        else
            UseIDtmEvents2(from, to, note);
    }
}

/// Makes one call to the frame, and logs when it fails or the frame doesn't support it.
template <typename Interface, typename Call>
void COnlineStateObserver::Send(const SourceLocation& location, const Call& call)
{
    LogFailure(m_status, location, [&] {
        const auto events = m_frame.GetFdtContainer().Query<Interface>();
        const HRESULT result = events ? call(*events.Get()) : E_FAIL;
        if (Failed(result))
            GetLogger().Log(LogLevel::Error, m_status.GetTag(), location, u"Failed!", Format(u"%d", result));
    });
}

void COnlineStateObserver::UseIDtmEvents(DtmState from, DtmState to)
{
    if (const auto isOnline = GetOnlineChange(from, to)) {
        Send<IDtmEvents>(SourceLocation(), [&](IDtmEvents& events) {
            return events.OnOnlineStateChanged(m_status.GetSystemTag(), ToVariantBool(*isOnline));
        });
    }
}

void COnlineStateObserver::UseIDtmEvents2(DtmState from, DtmState to, const Text& note)
{
    Send<IDtmEvents2>(SourceLocation(), [&](IDtmEvents2& events) {
        return events.OnStateChanged(m_status.GetSystemTag(), MakeTransitionDocument(from, to, note));
    });
}

std::u16string COnlineStateObserver::MakeTransitionDocument(DtmState from, DtmState to, const Text& note) const
{
    const SourceLocation location(u"COnlineStateObserver::MakeTransitionDocument");
    const Xml::Document document = GetXMLLoader().LoadFromString(transitionTemplate);
    if (!note.IsEmpty()) {
        LogFailure(m_status, location, [&] {
            const auto error = GetXMLLoader().LoadFromString(note).SelectSingleNode(u"//fdt:CommunicationError");
            if (error)
                CXMLUtilities::InsertChildAt(document, u"//DtmStateTransition", error);
        });
    }
    CXMLUtilities::SetNodeValue(document, u"//PreviousState/@fdt:dtmStateMachine", TransitionName(from));
    CXMLUtilities::SetNodeValue(document, u"//CurrentState/@fdt:dtmStateMachine", TransitionName(to));

    std::u16string xml = document.ToXml();
    if (GetLogger().IsWritten(LogLevel::LibraryTrace))
        GetLogger().Log(LogLevel::LibraryTrace, m_status.GetTag(), location, xml);
    return xml;
}
