#pragma once

#include "interfaces/fdt/DtmAuditTrailEvents.h"
#include "interfaces/fdt/DtmEvents.h"
#include "interfaces/fdt/DtmEvents2.h"
#include "interfaces/fdt/FdtActiveX.h"
#include "interfaces/fdt/FdtContainer.h"
#include "interfaces/fdt/FdtDialog.h"
#include "interfaces/fdt/FdtTopology.h"
#include "platform/com/ComObject.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

/// A frame that notes what an instance asks of it, and agrees to everything unless the test says otherwise.
///
/// It lives on the thread of the test.
class FakeFrame : public ComObject<IFdtContainer, IDtmEvents, IDtmEvents2, IFdtActiveX, IFdtDialog, IFdtTopology,
                                   IDtmAuditTrailEvents>
{
public:
    /// "LockDataSet(TAG)", in the order in which the calls came.
    std::vector<std::string> calls;
    /// What a call answers instead of yes, by its name.
    std::map<std::string, VariantBool> answers;
    std::map<std::string, HRESULT> results;
    /// Runs within a call, by its name.
    std::map<std::string, std::function<void()>> reactions;
    /// Interfaces that this frame lacks.
    std::vector<Guid> missing;
    Text schemaPath;
    std::map<std::u16string, ComPtr<IUnknown>> instances;
    Text children;

    std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

    HRESULT QueryInterface(const Guid& iid, void** object) override
    {
        if (std::ranges::find(missing, iid) == missing.end())
            return ComObject::QueryInterface(iid, object);
        *object = nullptr;
        return E_NOINTERFACE;
    }

    // IFdtContainer
    HRESULT GetXMLSchemaPath(Text* path) override
    {
        *path = schemaPath;
        return S_OK;
    }
    HRESULT LockDataSet(const Text& systemTag, VariantBool* answer) override
    {
        return Note("LockDataSet", {systemTag}, answer);
    }
    HRESULT UnlockDataSet(const Text& systemTag, VariantBool* answer) override
    {
        return Note("UnlockDataSet", {systemTag}, answer);
    }
    HRESULT SaveRequest(const Text& systemTag, VariantBool* answer) override
    {
        return Note("SaveRequest", {systemTag}, answer);
    }

    // IDtmEvents
    HRESULT OnApplicationClosed(const Text& invokeId) override { return Note("OnApplicationClosed", {invokeId}); }
    HRESULT OnDownloadFinished(const Text& invokeId, VariantBool success) override
    {
        return Note("OnDownloadFinished", {invokeId, Number(success)});
    }
    HRESULT OnErrorMessage(const Text& systemTag, const Text& message) override
    {
        return Note("OnErrorMessage", {systemTag, message});
    }
    HRESULT OnFunctionChanged(const Text& systemTag) override { return Note("OnFunctionChanged", {systemTag}); }
    HRESULT OnInvokedFunctionFinished(const Text& invokeId, VariantBool success) override
    {
        return Note("OnInvokedFunctionFinished", {invokeId, Number(success)});
    }
    HRESULT OnOnlineStateChanged(const Text& systemTag, VariantBool online) override
    {
        return Note("OnOnlineStateChanged", {systemTag, Number(online)});
    }
    HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override
    {
        return Note("OnParameterChanged", {systemTag, parameter});
    }
    HRESULT OnPreparedToRelease(const Text& systemTag) override { return Note("OnPreparedToRelease", {systemTag}); }
    HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) override
    {
        return Note("OnPreparedToReleaseCommunication", {systemTag});
    }
    HRESULT OnPrint(const Text& systemTag, const Text& functionCall) override
    {
        return Note("OnPrint", {systemTag, functionCall});
    }
    HRESULT OnProgress(const Text& systemTag, const Text& title, std::int32_t percent, VariantBool show) override
    {
        return Note("OnProgress", {systemTag, title, Number(percent), Number(show)});
    }
    HRESULT OnScanResponse(const Text& invokeId, const Text& response) override
    {
        return Note("OnScanResponse", {invokeId, response});
    }
    HRESULT OnUploadFinished(const Text& invokeId, VariantBool success) override
    {
        return Note("OnUploadFinished", {invokeId, Number(success)});
    }

    // IDtmEvents2
    HRESULT OnStateChanged(const Text& systemTag, const Text& transition) override
    {
        return Note("OnStateChanged", {systemTag, transition});
    }

    // IFdtActiveX
    HRESULT OpenActiveXControlRequest(const Text& systemTag, const Text& functionCall, VariantBool* answer) override
    {
        return Note("OpenActiveXControlRequest", {systemTag, functionCall}, answer);
    }
    HRESULT CloseActiveXControlRequest(const Text& invokeId, VariantBool* answer) override
    {
        return Note("CloseActiveXControlRequest", {invokeId}, answer);
    }

    // IFdtDialog
    HRESULT UserDialog(const Text& systemTag, const Text& message, Text* answer) override
    {
        *answer = u"<answer/>";
        return Note("UserDialog", {systemTag, message});
    }

    // IFdtTopology
    HRESULT GetChildNodes(const Text& systemTag, const Text& channelPath, Text* nodes) override
    {
        *nodes = children;
        return Note("GetChildNodes", {systemTag, channelPath});
    }
    HRESULT CreateChild(const Text& description, const Text& channelPath, Text* systemTag) override
    {
        *systemTag = u"CHILD";
        return Note("CreateChild", {description, channelPath});
    }
    HRESULT DeleteChild(const Text& systemTag, const Text& channelPath, VariantBool* answer) override
    {
        return Note("DeleteChild", {systemTag, channelPath}, answer);
    }
    HRESULT GetDtmForSystemTag(const Text& systemTag, ComPtr<IUnknown>* dtm) override
    {
        Note("GetDtmForSystemTag", {systemTag});
        *dtm = instances[systemTag.ToString()];
        return *dtm ? S_OK : E_FAIL;
    }
    HRESULT ReleaseDtmForSystemTag(const Text& systemTag, VariantBool* answer) override
    {
        return Note("ReleaseDtmForSystemTag", {systemTag}, answer);
    }

    // IDtmAuditTrailEvents
    HRESULT OnStartTransaction(const Text& systemTag, VariantBool* answer) override
    {
        return Note("OnStartTransaction", {systemTag}, answer);
    }
    HRESULT OnAuditTrailEvent(const Text& systemTag, const Text& event) override
    {
        return Note("OnAuditTrailEvent", {systemTag, event});
    }
    HRESULT OnEndTransaction(const Text& systemTag, VariantBool* answer) override
    {
        return Note("OnEndTransaction", {systemTag}, answer);
    }

private:
    static Text Number(std::int32_t value) { return Format(u"%d", value); }

    HRESULT Note(const std::string& name, const std::vector<Text>& arguments, VariantBool* answer = nullptr)
    {
        std::string call = name + "(";
        for (const Text& argument : arguments)
            call += (call.back() == '(' ? "" : ", ") + ToUtf8(argument);
        calls.push_back(call + ")");

        if (const auto reaction = reactions.find(name); reaction != reactions.end())
            reaction->second();
        if (answer)
            *answer = answers.contains(name) ? answers[name] : VARIANT_TRUE;
        return results.contains(name) ? results[name] : S_OK;
    }
};
