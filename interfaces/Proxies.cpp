#include "interfaces/Proxies.h"

#include "interfaces/UpdateUI.h"
#include "interfaces/fdt/Dtm.h"
#include "interfaces/fdt/DtmActiveXControl.h"
#include "interfaces/fdt/DtmAuditTrailEvents.h"
#include "interfaces/fdt/DtmEvents.h"
#include "interfaces/fdt/DtmEvents2.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/fdt/DtmScanResultEvents.h"
#include "interfaces/fdt/DtmSingleDeviceDataAccessEvents.h"
#include "interfaces/fdt/FdtActiveX.h"
#include "interfaces/fdt/FdtCommunication.h"
#include "interfaces/fdt/FdtCommunicationEvents.h"
#include "interfaces/fdt/FdtCommunicationEvents2.h"
#include "interfaces/fdt/FdtContainer.h"
#include "interfaces/fdt/FdtDialog.h"
#include "interfaces/fdt/FdtTopology.h"
#include "platform/com/Proxy.h"

namespace {

class FdtContainerProxy : public Proxy<IFdtContainer>
{
public:
    using Proxy::Proxy;

    HRESULT GetXMLSchemaPath(Text* path) override { return Call(&IFdtContainer::GetXMLSchemaPath, path); }
    HRESULT LockDataSet(const Text& systemTag, VariantBool* locked) override
    {
        return Call(&IFdtContainer::LockDataSet, systemTag, locked);
    }
    HRESULT UnlockDataSet(const Text& systemTag, VariantBool* unlocked) override
    {
        return Call(&IFdtContainer::UnlockDataSet, systemTag, unlocked);
    }
    HRESULT SaveRequest(const Text& systemTag, VariantBool* accepted) override
    {
        return Call(&IFdtContainer::SaveRequest, systemTag, accepted);
    }
};

class DtmEventsProxy : public Proxy<IDtmEvents>
{
public:
    using Proxy::Proxy;

    HRESULT OnApplicationClosed(const Text& invokeId) override
    {
        return Call(&IDtmEvents::OnApplicationClosed, invokeId);
    }
    HRESULT OnDownloadFinished(const Text& invokeId, VariantBool success) override
    {
        return Call(&IDtmEvents::OnDownloadFinished, invokeId, success);
    }
    HRESULT OnErrorMessage(const Text& systemTag, const Text& message) override
    {
        return Call(&IDtmEvents::OnErrorMessage, systemTag, message);
    }
    HRESULT OnFunctionChanged(const Text& systemTag) override
    {
        return Call(&IDtmEvents::OnFunctionChanged, systemTag);
    }
    HRESULT OnInvokedFunctionFinished(const Text& invokeId, VariantBool success) override
    {
        return Call(&IDtmEvents::OnInvokedFunctionFinished, invokeId, success);
    }
    HRESULT OnOnlineStateChanged(const Text& systemTag, VariantBool online) override
    {
        return Call(&IDtmEvents::OnOnlineStateChanged, systemTag, online);
    }
    HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override
    {
        return Call(&IDtmEvents::OnParameterChanged, systemTag, parameter);
    }
    HRESULT OnPreparedToRelease(const Text& systemTag) override
    {
        return Call(&IDtmEvents::OnPreparedToRelease, systemTag);
    }
    HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) override
    {
        return Call(&IDtmEvents::OnPreparedToReleaseCommunication, systemTag);
    }
    HRESULT OnPrint(const Text& systemTag, const Text& functionCall) override
    {
        return Call(&IDtmEvents::OnPrint, systemTag, functionCall);
    }
    HRESULT OnProgress(const Text& systemTag, const Text& title, std::int32_t percent, VariantBool show) override
    {
        return Call(&IDtmEvents::OnProgress, systemTag, title, percent, show);
    }
    HRESULT OnScanResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IDtmEvents::OnScanResponse, invokeId, response);
    }
    HRESULT OnUploadFinished(const Text& invokeId, VariantBool success) override
    {
        return Call(&IDtmEvents::OnUploadFinished, invokeId, success);
    }
};

class DtmEvents2Proxy : public Proxy<IDtmEvents2>
{
public:
    using Proxy::Proxy;

    HRESULT OnStateChanged(const Text& systemTag, const Text& transition) override
    {
        return Call(&IDtmEvents2::OnStateChanged, systemTag, transition);
    }
};

class DtmScanResultEventsProxy : public Proxy<IDtmScanResultEvents>
{
public:
    using Proxy::Proxy;

    HRESULT OnScanResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IDtmScanResultEvents::OnScanResponse, invokeId, response);
    }
};

class DtmAuditTrailEventsProxy : public Proxy<IDtmAuditTrailEvents>
{
public:
    using Proxy::Proxy;

    HRESULT OnStartTransaction(const Text& systemTag, VariantBool* accepted) override
    {
        return Call(&IDtmAuditTrailEvents::OnStartTransaction, systemTag, accepted);
    }
    HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) override
    {
        return Call(&IDtmAuditTrailEvents::OnAuditTrailEvent, systemTag, event);
    }
    HRESULT OnEndTransaction(const Text& systemTag, VariantBool* accepted) override
    {
        return Call(&IDtmAuditTrailEvents::OnEndTransaction, systemTag, accepted);
    }
};

class DtmSingleDeviceDataAccessEventsProxy : public Proxy<IDtmSingleDeviceDataAccessEvents>
{
public:
    using Proxy::Proxy;

    HRESULT OnItemListResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IDtmSingleDeviceDataAccessEvents::OnItemListResponse, invokeId, response);
    }
    HRESULT OnReadResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IDtmSingleDeviceDataAccessEvents::OnReadResponse, invokeId, response);
    }
    HRESULT OnWriteResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IDtmSingleDeviceDataAccessEvents::OnWriteResponse, invokeId, response);
    }
};

class FdtActiveXProxy : public Proxy<IFdtActiveX>
{
public:
    using Proxy::Proxy;

    HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VariantBool* accepted) override
    {
        return Call(&IFdtActiveX::OpenActiveXControlRequest, systemTag, functionCall, accepted);
    }
    HRESULT CloseActiveXControlRequest(const Text& invokeId, VariantBool* accepted) override
    {
        return Call(&IFdtActiveX::CloseActiveXControlRequest, invokeId, accepted);
    }
};

class FdtDialogProxy : public Proxy<IFdtDialog>
{
public:
    using Proxy::Proxy;

    HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) override
    {
        return Call(&IFdtDialog::UserDialog, systemTag, message, answer);
    }
};

class FdtTopologyProxy : public Proxy<IFdtTopology>
{
public:
    using Proxy::Proxy;

    HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* children) override
    {
        return Call(&IFdtTopology::GetChildNodes, systemTag, channelPath, children);
    }
    HRESULT CreateChild(const Text& description, const Text& channelPath, Text* systemTag) override
    {
        return Call(&IFdtTopology::CreateChild, description, channelPath, systemTag);
    }
    HRESULT DeleteChild(const Text& systemTag, const Text& channelPath, VariantBool* deleted) override
    {
        return Call(&IFdtTopology::DeleteChild, systemTag, channelPath, deleted);
    }
    HRESULT GetDtmForSystemTag(const Text& systemTag, ComPtr<IUnknown>* dtm) override
    {
        return Call(&IFdtTopology::GetDtmForSystemTag, systemTag, dtm);
    }
    HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VariantBool* released) override
    {
        return Call(&IFdtTopology::ReleaseDtmForSystemTag, systemTag, released);
    }
};

class FdtCommunicationProxy : public Proxy<IFdtCommunication>
{
public:
    using Proxy::Proxy;

    HRESULT Abort(const Text& abort) override { return Call(&IFdtCommunication::Abort, abort); }
    HRESULT ConnectRequest(IFdtCommunicationEvents* events, const Text& invokeId, const Text& protocolId,
                           const Text& request, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::ConnectRequest, events, invokeId, protocolId, request, accepted);
    }
    HRESULT DisconnectRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::DisconnectRequest, invokeId, request, accepted);
    }
    HRESULT TransactionRequest(const Text& invokeId, const Text& request, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::TransactionRequest, invokeId, request, accepted);
    }
    HRESULT GetSupportedProtocols(Text* protocols) override
    {
        return Call(&IFdtCommunication::GetSupportedProtocols, protocols);
    }
    HRESULT SequenceBegin(const Text& sequence, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::SequenceBegin, sequence, accepted);
    }
    HRESULT SequenceStart(const Text& sequence, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::SequenceStart, sequence, accepted);
    }
    HRESULT SequenceEnd(const Text& sequence, VariantBool* accepted) override
    {
        return Call(&IFdtCommunication::SequenceEnd, sequence, accepted);
    }
};

class FdtCommunicationEventsProxy : public Proxy<IFdtCommunicationEvents>
{
public:
    using Proxy::Proxy;

    HRESULT OnAbort(const Text& communicationReference) override
    {
        return Call(&IFdtCommunicationEvents::OnAbort, communicationReference);
    }
    HRESULT OnConnectResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IFdtCommunicationEvents::OnConnectResponse, invokeId, response);
    }
    HRESULT OnDisconnectResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IFdtCommunicationEvents::OnDisconnectResponse, invokeId, response);
    }
    HRESULT OnTransactionResponse(const Text& invokeId, const Text& response) override
    {
        return Call(&IFdtCommunicationEvents::OnTransactionResponse, invokeId, response);
    }
};

class FdtCommunicationEvents2Proxy : public Proxy<IFdtCommunicationEvents2>
{
public:
    using Proxy::Proxy;

    HRESULT OnConnectResponse2(const Text& invokeId, const Text& parentInformation, const Text& response) override
    {
        return Call(&IFdtCommunicationEvents2::OnConnectResponse2, invokeId, parentInformation, response);
    }
};

class DtmParameterProxy : public Proxy<IDtmParameter>
{
public:
    using Proxy::Proxy;

    HRESULT GetParameters(const Text& parameterPath, Text* parameters) override
    {
        return Call(&IDtmParameter::GetParameters, parameterPath, parameters);
    }
    HRESULT SetParameters(const Text& parameterPath, const Text& parameters, VariantBool* result) override
    {
        return Call(&IDtmParameter::SetParameters, parameterPath, parameters, result);
    }
};

class DtmActiveXControlProxy : public Proxy<IDtmActiveXControl>
{
public:
    using Proxy::Proxy;

    HRESULT Init(const Text& invokeId, const Text& functionCall, IDtm* dtm, VariantBool* result) override
    {
        return Call(&IDtmActiveXControl::Init, invokeId, functionCall, dtm, result);
    }
    HRESULT PrepareToRelease(VariantBool* result) override
    {
        return Call(&IDtmActiveXControl::PrepareToRelease, result);
    }
};

class UpdateUIProxy : public Proxy<IUpdateUI>
{
public:
    using Proxy::Proxy;

    HRESULT Update(UpdateCode code, const Text& text) override { return Call(&IUpdateUI::Update, code, text); }
};

} // namespace

void RegisterProxies()
{
    RegisterProxy<FdtContainerProxy>();
    RegisterProxy<DtmEventsProxy>();
    RegisterProxy<DtmEvents2Proxy>();
    RegisterProxy<DtmScanResultEventsProxy>();
    RegisterProxy<DtmAuditTrailEventsProxy>();
    RegisterProxy<DtmSingleDeviceDataAccessEventsProxy>();
    RegisterProxy<FdtActiveXProxy>();
    RegisterProxy<FdtDialogProxy>();
    RegisterProxy<FdtTopologyProxy>();
    RegisterProxy<FdtCommunicationProxy>();
    RegisterProxy<FdtCommunicationEventsProxy>();
    RegisterProxy<FdtCommunicationEvents2Proxy>();
    RegisterProxy<DtmParameterProxy>();
    RegisterProxy<DtmActiveXControlProxy>();
    RegisterProxy<UpdateUIProxy>();
}
