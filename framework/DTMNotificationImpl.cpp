/*
 * Reports events of a DTM to its frame. Plain notifications go through Send, which looks up the
 * interface, skips the call when the frame lacks it and logs a failed result. Where the frame's
 * answer matters, as for save requests and audit trail transactions, the method calls the
 * interface itself and returns whether the frame accepted. Finished transfers first update the
 * status and publish the data set and then tell the frame, while explorer responses go to the
 * frame first and then to the explorer view. Log entries carry locations that begin with
 * CDTMBaseImpl, so search the log for that name.
 */
#include "framework/DTMNotificationImpl.h"

#include "framework/FrameInterfaces.h"
#include "framework/FunctionManager.h"
#include "framework/LogFailure.h"
#include "framework/PersistenceManager.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/fdt/DtmSingleDeviceDataAccessEvents.h"
#include "platform/text/Format.h"
#include "platform/threads/Apartment.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

namespace {

/// Frames that accept no other scan result get this one.
constexpr std::u16string_view emptyTopologyScan =
    u"<?xml version='1.0'?>\t\t\t\t\t\t\t\t"
    u"<TopologyScan xmlns='x-schema:DTMTopologyScanSchema.xml' xmlns:dtmInfo='x-schema:DTMInformationSchema.xml' "
    u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml' >\t\t\t\t\t\t\t\t"
    u"</TopologyScan>";

// Tells a topology scan from other scan responses by its namespace. Text that cannot be loaded and
// XML of another schema both end in the catch block, so the caller gets false and never an
// exception.
bool IsTopologyScan(std::u16string_view response)
try {
    CXMLLoader& loader = GetXMLLoader();
    loader.CheckNamespace(loader.LoadFromString(response), u"x-schema:DTMTopologyScanSchema.xml");
    return true;
} catch (...) {
    return false;
}

} // namespace

CDTMNotificationImpl::CDTMNotificationImpl(CFrameInterfaces& frame, IDTMStatus& status, IControlNotifier& controls,
                                           CPersistenceManager& persistence, const CFunctionManager& functions)
    : m_frame(frame), m_status(status), m_controls(controls), m_persistence(persistence), m_functions(functions)
{
}

void CDTMNotificationImpl::LogRefusal(const SourceLocation& location, std::u16string_view message, HRESULT result)
{
    // The result is written as a signed decimal number: E_FAIL, which is 0x80004005, appears as
    // -2147467259.
    GetLogger().Log(LogLevel::Error, m_status.GetTag(), location, message, Format(u"%d", result));
}

/// Makes one call to the frame if it has the interface.
template <typename Interface, typename Call>
void CDTMNotificationImpl::Send(const SourceLocation& location, std::u16string_view failure, const Call& call)
{
    // The lookup of the interface runs inside LogFailure as well, so an exception from it is
    // treated like one from the call itself.
    LogFailure(m_status, location, [&] {
        const auto frame = m_frame.Get<Interface>();
        // A frame without the interface is no error here: nothing is called and nothing is logged.
        if (!frame)
            return;
        const HRESULT result = call(*frame.Get());
        if (Failed(result))
            LogRefusal(location, failure, result);
    });
}

void CDTMNotificationImpl::SignalParameterChanged()
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalParameterChanged"), u"OnParameterChanged failed!",
                     [&](auto& events) { return events.OnParameterChanged(m_status.GetSystemTag(), u""); });
}

// Returns true only if the call succeeded and the frame also accepted. Without a container the
// answer is false and no refusal is logged; the other two ways to fail get different messages, so
// the log tells a failed call from a declined one.
bool CDTMNotificationImpl::SignalSaveRequest()
{
    const SourceLocation location(u"CDTMBaseImpl::SignalSaveRequest");
    return LogFailure(m_status, location, [&] {
        const auto container = m_frame.GetFdtContainer();
        if (!container)
            return false;
        // Starting with VARIANT_FALSE makes a frame that succeeds without writing its answer count
        // as one that declined.
        VariantBool accepted = VARIANT_FALSE;
        const HRESULT result = container->SaveRequest(m_status.GetSystemTag(), &accepted);
        if (Failed(result))
            LogRefusal(location, u"SaveRequest failed!", result);
        else if (!IsTrue(accepted))
            GetLogger().Log(LogLevel::Error, m_status.GetTag(), location, u"SaveRequest was not accepted!");
        return Succeeded(result) && IsTrue(accepted);
    });
}

void CDTMNotificationImpl::SignalFunctionChanged()
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalFunctionChanged"), u"OnFunctionChanged failed!",
                     [&](auto& events) { return events.OnFunctionChanged(m_status.GetSystemTag()); });
}

void CDTMNotificationImpl::SignalFunctionFinished(const Text& invokeId, bool success)
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalFunctionFinished"), u"OnInvokedFunctionFinished failed!",
                     [&](auto& events) { return events.OnInvokedFunctionFinished(invokeId, ToVariantBool(success)); });
}

void CDTMNotificationImpl::SignalApplicationClosed(const Text& invokeId)
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SingalApplicationClosed"), u"OnApplicationClosed failed!",
                     [&](auto& events) { return events.OnApplicationClosed(invokeId); });
}

// The table of frame calls in DTMStateMachine.cpp lists OnPreparedToRelease for the state Zombie
// alone. Send does not look at the state, so the caller has to reach Zombie first when the frame
// is newer than version 1.2.
void CDTMNotificationImpl::SignalPreparedToRelease()
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalPreparedToRelease"), u"OnPreparedToRelease failed!",
                     [&](auto& events) { return events.OnPreparedToRelease(m_status.GetSystemTag()); });
}

// Chooses the receiver by the kind of response. A topology scan goes to IDtmEvents whatever the
// version. Another result goes unchanged to IDtmScanResultEvents if the frame has it; if not, a
// frame of version 1.2 gets an empty topology under the same scan id, and a newer frame gets
// nothing.
void CDTMNotificationImpl::SignalScanResponse(const Text& scanId, const Text& response)
{
    const SourceLocation location(u"CDTMBaseImpl::SignalScanResponse");
    const std::u16string_view failure = u"OnScanResponse failed!";
    // The generic parameter lets the same lambda serve both interfaces, as each has an
    // OnScanResponse with these arguments.
    const auto send = [&](auto& events) { return events.OnScanResponse(scanId, response); };
    if (IsTopologyScan(response)) {
        Send<IDtmEvents>(location, failure, send);
        return;
    }

    // This only probes for the interface, because Send does not tell its caller whether it found
    // one.
    const bool hasScanResultEvents =
        LogFailure(m_status, location, [&] { return static_cast<bool>(m_frame.GetDtmScanResultEvents()); });
    if (hasScanResultEvents) {
        Send<IDtmScanResultEvents>(location, failure, send);
    } else if (m_status.GetFdtVersion() == Fdt::Version::V1_2) {
        Send<IDtmEvents>(location, failure, [&](auto& events) {
            events.OnScanResponse(scanId, emptyTopologyScan);
            return S_OK;
        });
    }
}

void CDTMNotificationImpl::SignalError(const Text& message)
{
    // The object must have a name and stay in scope: it covers the call below until the frame
    // returns, while a temporary would be destroyed before Send starts.
    const Threading::IdleTime idleTime; // Some frames wait for the user.
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalError"), u"OnErrorMessage failed!",
                     [&](auto& events) { return events.OnErrorMessage(m_status.GetSystemTag(), message); });
}

void CDTMNotificationImpl::SignalOnlineStateChanged(bool online)
{
    Send<IDtmEvents>(
        SourceLocation(u"CDTMBaseImpl::SignalOnlineStateChanged"), u"OnOnlineStateChanged failed!",
        [&](auto& events) { return events.OnOnlineStateChanged(m_status.GetSystemTag(), ToVariantBool(online)); });
}

void CDTMNotificationImpl::SignalPreparedToReleaseCommunication()
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalPreparedToReleaseCommunication"),
                     u"OnPreparedToReleaseCommunication failed!",
                     [&](auto& events) { return events.OnPreparedToReleaseCommunication(m_status.GetSystemTag()); });
}

void CDTMNotificationImpl::SignalProgress(const Text& title, std::int32_t percent, bool show)
{
    Send<IDtmEvents>(SourceLocation(u"CDTMBaseImpl::SignalProgress"), u"OnProgress failed!", [&](auto& events) {
        return events.OnProgress(m_status.GetSystemTag(), title, percent, ToVariantBool(show));
    });
}

/// Notes that the device and the data set hold the same values now. Returns whether that could be published.
bool CDTMNotificationImpl::PublishLoadedDataSet(const SourceLocation& location)
{
    return LogFailure(m_status, location, [&] {
        // Both values are set before Publish runs. If Publish throws, they stay as set here, and
        // the function does not return true.
        m_status.SetIsModifiedInDevice(false);
        m_status.SetDataSetState(Fdt::DataSetState::AllDataLoaded);
        m_persistence.Publish();
        return true;
    });
}

// The frame hears of success only when the upload succeeded and its data could be published. If
// success is true but publishing fails, OnUploadFinished still comes, with VARIANT_FALSE, so the
// frame is not left waiting for the invoke id.
void CDTMNotificationImpl::SignalUploadFinished(const Text& invokeId, bool success)
{
    const SourceLocation location(u"CDTMBaseImpl::SignalUploadFinished");
    // The short circuit matters: after a failed transfer neither the modified flag nor the data
    // set state may change. Publishing also has to precede the event, since the event reports its
    // outcome.
    const bool isPublished = success && PublishLoadedDataSet(location);
    Send<IDtmEvents>(location, u"OnUploadFinished failed!",
                     [&](auto& events) { return events.OnUploadFinished(invokeId, ToVariantBool(isPublished)); });
}

void CDTMNotificationImpl::SignalDownloadFinished(const Text& invokeId, bool success)
{
    const SourceLocation location(u"CDTMBaseImpl::SignalDownloadFinished");
    // A successful download leaves the device and the data set equal just as an upload does, so
    // both share the same step.
    const bool isPublished = success && PublishLoadedDataSet(location);
    Send<IDtmEvents>(location, u"OnDownloadFinished failed!",
                     [&](auto& events) { return events.OnDownloadFinished(invokeId, ToVariantBool(isPublished)); });
}

void CDTMNotificationImpl::SignalPrint(std::int32_t functionId, bool checkPrintable)
{
    const SourceLocation location(u"CDTMBaseImpl::SignalPrint");
    // This outer LogFailure covers the printable check and the building of the call, which happen
    // before Send opens its own.
    LogFailure(m_status, location, [&] {
        // If the check throws, the lambda ends here and the frame gets no print request. Callers
        // that pass false skip the check.
        if (checkPrintable)
            m_functions.CheckFunctionPrintable(functionId);
        const Text functionCall = CFunctionManager::BuildFunctionCall(functionId);
        Send<IDtmEvents>(location, u"OnPrint failed!",
                         [&](auto& events) { return events.OnPrint(m_status.GetSystemTag(), functionCall); });
    });
}

// Opens a transaction for true and closes it for false. False comes back when the frame has no
// audit trail, when the call fails and when the frame declines.
bool CDTMNotificationImpl::SignalAuditTrailTransaction(bool start)
{
    const SourceLocation location(u"CDTMBaseImpl::SignalAuditTrailTransaction");
    return LogFailure(m_status, location, [&] {
        const auto auditTrail = m_frame.GetDtmAuditTrailEvents();
        if (!auditTrail)
            return false;
        VariantBool accepted = VARIANT_FALSE;
        const Text systemTag = m_status.GetSystemTag();
        const HRESULT result = start ? auditTrail->OnStartTransaction(systemTag, &accepted)
                                     : auditTrail->OnEndTransaction(systemTag, &accepted);
        const bool isAccepted = Succeeded(result) && IsTrue(accepted);
        // Unlike SignalSaveRequest, this uses one message for a failed and a declined call. The
        // logged number tells them apart: a declined call that returned S_OK shows 0.
        if (!isAccepted)
            LogRefusal(location, start ? u"OnStartTransaction failed!" : u"OnEndTransaction failed!", result);
        return isAccepted;
    });
}

void CDTMNotificationImpl::SignalAuditTrailEvent(const Text& event)
{
    LogFailure(m_status, SourceLocation(u"CDTMBaseImpl::SignalAuditTrailEvent"), [&] {
        // Validation comes before the lookup, so an event is checked even if the frame keeps no
        // audit trail, and one that makes Validate throw does not reach the frame.
        GetXMLLoader().Validate(u"CDTMBaseImpl::SignalAuditTrailEvent", event, Validation::On);
        if (const auto auditTrail = m_frame.GetDtmAuditTrailEvents())
            auditTrail->OnAuditTrailEvent(m_status.GetSystemTag(), event);
    });
}

/// The explorer view shows what was sent to the frame, even if the frame refused it.
void CDTMNotificationImpl::SendExplorerResponse(const SourceLocation& location, ResponseMethod method,
                                                const Text& invokeId, const Text& response)
{
    // The three explorer responses differ only in the method they pass as a member pointer.
    // Without the interface neither the frame nor the explorer view is told.
    LogFailure(m_status, location, [&] {
        const auto events = m_frame.Get<IDtmSingleDeviceDataAccessEvents>();
        if (!events)
            return;
        (events.Get()->*method)(invokeId, response);
        m_controls.NotifyControl(u"DTMExplorerUI.ExplorerView", UpdateCode::ExplorerResponse, response);
    });
}

void CDTMNotificationImpl::SignalItemListResponse(const Text& invokeId, const Text& response)
{
    SendExplorerResponse(SourceLocation(u"CDTMBaseImpl::SignalItemListResponse"),
                         &IDtmSingleDeviceDataAccessEvents::OnItemListResponse, invokeId, response);
}

void CDTMNotificationImpl::SignalWriteResponse(const Text& invokeId, const Text& response)
{
    SendExplorerResponse(SourceLocation(u"CDTMBaseImpl::SignalWriteResponse"),
                         &IDtmSingleDeviceDataAccessEvents::OnWriteResponse, invokeId, response);
}

void CDTMNotificationImpl::SignalReadResponse(const Text& invokeId, const Text& response)
{
    SendExplorerResponse(SourceLocation(u"CDTMBaseImpl::SignalReadResponse"),
                         &IDtmSingleDeviceDataAccessEvents::OnReadResponse, invokeId, response);
}
