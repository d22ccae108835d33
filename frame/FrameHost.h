#pragma once

#include "interfaces/FdtEnumerations.h"
#include "interfaces/fdt/DtmAuditTrailEvents.h"
#include "interfaces/fdt/DtmEvents.h"
#include "interfaces/fdt/DtmEvents2.h"
#include "interfaces/fdt/DtmScanResultEvents.h"
#include "interfaces/fdt/DtmSingleDeviceDataAccessEvents.h"
#include "interfaces/fdt/FdtActiveX.h"
#include "interfaces/fdt/FdtContainer.h"
#include "interfaces/fdt/FdtDialog.h"
#include "interfaces/fdt/FdtTopology.h"
#include "platform/com/ComObject.h"

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

/// Plays an engineering tool as an instance sees it. It records each call and answers yes by default.
///
/// It belongs to the thread that creates it. Calls from other threads are handled there while it waits.
class FrameHost : public ComObject<IFdtContainer, IDtmEvents, IDtmEvents2, IFdtActiveX, IFdtDialog, IFdtTopology,
                                   IDtmAuditTrailEvents, IDtmScanResultEvents, IDtmSingleDeviceDataAccessEvents>
{
public:
    explicit FrameHost(Fdt::Version version = Fdt::Version::V1_2);

    /// Lists the calls in their order, such as "LockDataSet(TAG)". Calls for the path of the schemas are not recorded.
    std::vector<std::string> calls;
    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
    /// Handles calls until one begins with the text, and returns that call. The first `seen` calls don't count. Returns
    /// an empty text when no call at all arrives within `LongestWait`.
    [[nodiscard]] std::string WaitForCall(std::string_view beginning, std::size_t seen = 0);

    // Tests can change the following. The keys are the names of the calls.

    /// These calls get another answer than yes.
    std::map<std::string, VariantBool, std::less<>> answers;
    std::map<std::string, HRESULT, std::less<>> results;
    /// These run during the call, and find its arguments in `arguments`.
    std::map<std::string, std::function<void()>, std::less<>> reactions;
    std::vector<Text> arguments;
    /// This frame lacks these interfaces.
    std::vector<Guid> missing;
    /// This is the folder of the schemas. It is null when the frame has none.
    Text schemaPath;
    /// The user presses these buttons in the next dialogs. Later dialogs get their default buttons.
    std::deque<Fdt::DefaultButton> pressedButtons;
    /// Finds the instances by their system tags. `children` is the document that lists those below them.
    std::map<std::u16string, ComPtr<IUnknown>, std::less<>> instances;
    Text children;

    HRESULT QueryInterface(const Guid& iid, void** object) override;

    // IFdtContainer
    HRESULT GetXMLSchemaPath(Text* path) override;
    /// An instance can lock its data set only once until it unlocks it or is released.
    HRESULT LockDataSet(const Text& systemTag, VariantBool* locked) override;
    HRESULT UnlockDataSet(const Text& systemTag, VariantBool* unlocked) override;
    HRESULT SaveRequest(const Text& systemTag, VariantBool* accepted) override;

    // IDtmEvents
    HRESULT OnApplicationClosed(const Text& invokeId) override;
    HRESULT OnDownloadFinished(const Text& invokeId, VariantBool success) override;
    HRESULT OnErrorMessage(const Text& systemTag, const Text& message) override;
    HRESULT OnFunctionChanged(const Text& systemTag) override;
    HRESULT OnInvokedFunctionFinished(const Text& invokeId, VariantBool success) override;
    HRESULT OnOnlineStateChanged(const Text& systemTag, VariantBool online) override;
    HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override;
    HRESULT OnPreparedToRelease(const Text& systemTag) override;
    HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) override;
    HRESULT OnPrint(const Text& systemTag, const Text& functionCall) override;
    HRESULT OnProgress(const Text& systemTag, const Text& title, std::int32_t percent, VariantBool show) override;
    /// This function is also part of IDtmScanResultEvents.
    HRESULT OnScanResponse(const Text& invokeId, const Text& response) override;
    HRESULT OnUploadFinished(const Text& invokeId, VariantBool success) override;

    // IDtmEvents2
    HRESULT OnStateChanged(const Text& systemTag, const Text& transition) override;

    // IFdtActiveX
    HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VariantBool* accepted) override;
    HRESULT CloseActiveXControlRequest(const Text& invokeId, VariantBool* accepted) override;

    // IFdtDialog
    HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) override;

    // IFdtTopology
    HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* nodes) override;
    HRESULT CreateChild(const Text& description, const Text& channelPath, Text* systemTag) override;
    HRESULT DeleteChild(const Text& systemTag, const Text& channelPath, VariantBool* deleted) override;
    HRESULT GetDtmForSystemTag(const Text& systemTag, ComPtr<IUnknown>* dtm) override;
    HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VariantBool* released) override;

    // IDtmAuditTrailEvents
    HRESULT OnStartTransaction(const Text& systemTag, VariantBool* accepted) override;
    HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) override;
    HRESULT OnEndTransaction(const Text& systemTag, VariantBool* accepted) override;

    // IDtmSingleDeviceDataAccessEvents
    HRESULT OnItemListResponse(const Text& invokeId, const Text& response) override;
    HRESULT OnReadResponse(const Text& invokeId, const Text& response) override;
    HRESULT OnWriteResponse(const Text& invokeId, const Text& response) override;

private:
    HRESULT Note(std::string_view name, std::vector<Text> callArguments, VariantBool* answer = nullptr);

    std::set<std::u16string> m_locks;
};
