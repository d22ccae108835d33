/*
 * Declares the notifier through which a DTM reports to its frame. Its public methods implement
 * IDTMNotification, and the private helpers hold the steps they share: calling an interface,
 * logging a refusal and publishing a transferred data set. It keeps no state of its own, just
 * references to its collaborators.
 */
#pragma once

#include "interfaces/DTMNotification.h"
#include "interfaces/fdt/DtmSingleDeviceDataAccessEvents.h"
#include "runtime/SourceLocation.h"

/* Forward declarations are enough, because these types appear here only as references. */
class CFrameInterfaces;
class CFunctionManager;
class CPersistenceManager;
class IControlNotifier;
class IDTMStatus;

class CDTMNotificationImpl : public IDTMNotification
{
public:
    /* Binds the references and calls nothing, so the arguments need not be ready for use yet. */
    CDTMNotificationImpl(CFrameInterfaces& frame, IDTMStatus& status, IControlNotifier& controls,
                         CPersistenceManager& persistence, const CFunctionManager& functions);

    void SignalParameterChanged() override;
    /* False also covers a frame that has no container to ask. */
    bool SignalSaveRequest() override;
    void SignalFunctionChanged() override;
    void SignalFunctionFinished(const Text& invokeId, bool success) override;
    void SignalApplicationClosed(const Text& invokeId) override;
    void SignalPreparedToRelease() override;
    void SignalScanResponse(const Text& scanId, const Text& response) override;
    void SignalError(const Text& message) override;
    void SignalOnlineStateChanged(bool online) override;
    void SignalPreparedToReleaseCommunication() override;
    void SignalProgress(const Text& title, std::int32_t percent, bool show) override;
    /* The flag passed on to the frame can be false although success is true, namely when
       publishing fails. */
    void SignalUploadFinished(const Text& invokeId, bool success) override;
    void SignalDownloadFinished(const Text& invokeId, bool success) override;
    void SignalPrint(std::int32_t functionId, bool checkPrintable) override;
    bool SignalAuditTrailTransaction(bool start) override;
    void SignalAuditTrailEvent(const Text& event) override;
    void SignalItemListResponse(const Text& invokeId, const Text& response) override;
    void SignalWriteResponse(const Text& invokeId, const Text& response) override;
    void SignalReadResponse(const Text& invokeId, const Text& response) override;

private:
    using ResponseMethod = HRESULT (IDtmSingleDeviceDataAccessEvents::*)(const Text& invokeId, const Text& response);

    /* The template is defined in the source file, so it can be instantiated only there. */
    template <typename Interface, typename Call>
    void Send(const SourceLocation& location, std::u16string_view failure, const Call& call);
    void SendExplorerResponse(const SourceLocation& location, ResponseMethod method, const Text& invokeId,
                              const Text& response);
    bool PublishLoadedDataSet(const SourceLocation& location);
    void LogRefusal(const SourceLocation& location, std::u16string_view message, HRESULT result);

    /* The references are not owned: the objects behind them must outlive this one. */
    CFrameInterfaces& m_frame;
    IDTMStatus& m_status;
    IControlNotifier& m_controls;
    CPersistenceManager& m_persistence;
    const CFunctionManager& m_functions;
};
