/*
 * Declares the callbacks through which an instance reports to its frame. Methods that take an
 * invoke id answer one particular request, while those that take a system tag concern the instance
 * as a whole.
 */
#pragma once

#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Receives the events of an instance. The system tag is the frame's name for that instance.
class IDtmEvents : public IUnknown
{
public:
    static constexpr Guid Iid = u"F15BA42E-BBF1-42ED-8009-7F664A002CFB"_guid;

    virtual HRESULT OnApplicationClosed(const Text& invokeId) = 0;
    // The invoke id is the one passed to `IDtmOnlineParameter::DownloadRequest`, which lets the
    // receiver match this end to its request.
    virtual HRESULT OnDownloadFinished(const Text& invokeId, VariantBool success) = 0;
    virtual HRESULT OnErrorMessage(const Text& systemTag, const Text& message) = 0;
    virtual HRESULT OnFunctionChanged(const Text& systemTag) = 0;
    virtual HRESULT OnInvokedFunctionFinished(const Text& invokeId, VariantBool success) = 0;
    virtual HRESULT OnOnlineStateChanged(const Text& systemTag, VariantBool online) = 0;
    virtual HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) = 0;
    virtual HRESULT OnPreparedToRelease(const Text& systemTag) = 0;
    virtual HRESULT OnPreparedToReleaseCommunication(const Text& systemTag) = 0;
    virtual HRESULT OnPrint(const Text& systemTag, const Text& functionCall) = 0;
    virtual HRESULT OnProgress(const Text& systemTag, const Text& title, std::int32_t percent, VariantBool show) = 0;
    // `IDtmScanResultEvents` has the same method for protocols with their own kind of document.
    virtual HRESULT OnScanResponse(const Text& invokeId, const Text& response) = 0;
    virtual HRESULT OnUploadFinished(const Text& invokeId, VariantBool success) = 0;
};
