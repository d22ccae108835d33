#pragma once

#include "core/BrandingManager.h"
#include "core/DeviceWorker.h"
#include "core/GraphTests.h"
#include "core/MethodRuns.h"
#include "core/ParameterAccess.h"
#include "core/Transfers.h"
#include "core/reports/Reports.h"
#include "framework/DTMBase.h"
#include "interfaces/DTMCore.h"
#include "interfaces/MethodInteraction.h"
#include "interfaces/ObserveUIAccess.h"
#include "interfaces/UserInteraction.h"
#include "interfaces/fdt/DtmDocumentation.h"
#include "interfaces/fdt/DtmOnlineParameter.h"
#include "interfaces/fdt/FdtCommunicationEvents.h"
#include "runtime/Settings.h"

/// Implements the DTM of the positioner.
///
/// When an online request of the frame is refused or fails, the call still succeeds, with a negative or empty result.
/// User interfaces get E_FAIL for a failure. After its release, the instance does nothing.
class CDTMCoreImpl : public CDTMBase,
                     public IDTMCore,
                     public IFdtCommunicationEvents,
                     public IDtmDocumentation,
                     public IDtmOnlineParameter,
                     public IUserInteraction,
                     public IParameterAccess,
                     public IMethodInteraction,
                     public IObserveUIAccess
{
public:
    static constexpr Guid ClassId = u"6B217CE4-2312-4405-8085-552215520F6D"_guid;

    CDTMCoreImpl();
    ~CDTMCoreImpl() override;

    /// `moduleFolder` holds the library and its files. Returns whether the instance can be used.
    bool OnFinalConstruct(std::u16string_view moduleFolder);

    // IDTMBaseCallback
    void Callback_InitializeLogging() override;
    void Callback_SetLanguage(const Text& languageId) override;
    Text Callback_GetTag() const override { return m_worker->GetDevice().GetTag().GetValue(); }
    Guid Callback_GetClassID() const override { return ClassId; }

    bool Callback_IsDeviceTypeSupported(const CDeviceType& deviceType) override;
    void Callback_RenewDeviceType(CDeviceType& deviceType) override;
    void Callback_InitNew(const CDeviceType& deviceType) override;
    bool Callback_SetCommunication() override;
    CommunicationRelease Callback_PrepareToReleaseCommunication() override;
    bool Callback_PrepareToRelease() override;
    void Callback_Release() override;

    FunctionResult Callback_InvokeFunction(std::int32_t functionId, const Text& invokeId) override;
    void Callback_UpdateFunctionStatus(Xml::Document& functions, Fdt::OperationPhase phase) override;

    void Callback_FillInformationDocument(CDTMInformationDocument& document) override;
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override;
    bool Callback_SetParameterDocument(CDTMParameterDocument& document) override;
    Text Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType, const Text& protocolId) override;

    Variant Callback_GetItem(const Text& name) override;
    bool Callback_SetItem(const Text& name, const Variant& value) override;

    // IFdtCommunicationEvents. These do nothing, as the responses of the device go to whoever sent the request.
    HRESULT OnAbort(const Text&) override { return S_OK; }
    HRESULT OnConnectResponse(const Text&, const Text&) override { return S_OK; }
    HRESULT OnDisconnectResponse(const Text&, const Text&) override { return S_OK; }
    HRESULT OnTransactionResponse(const Text&, const Text&) override { return S_OK; }

    // IDtmDocumentation
    HRESULT GetDocumentation(const Text& functionCall, Text* documentation) override;

    // IDtmOnlineParameter
    HRESULT CancelAction(const Text& invokeId, VariantBool* result) override;
    HRESULT DownloadRequest(const Text& invokeId, const Text& parameterPath, VariantBool* result) override;
    HRESULT UploadRequest(const Text& invokeId, const Text& parameterPath, VariantBool* result) override;

    // IUserInteraction
    HRESULT ShowMessage(Fdt::MessageType type, const Text& title, const Text& message) override;
    HRESULT ShowMessageBox(Fdt::MessageType type, const Text& title, const Text& message, Fdt::MessageButtons buttons,
                           Fdt::DefaultButton defaultButton, Fdt::PressedButton* answer) override;

    // IParameterAccess
    HRESULT GetLayoutDescription(const Text& progId, DataSetCode dataSetCode, Text* layout) override;
    HRESULT GetViewDataByViewId(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                Text* viewData) override;
    HRESULT GetViewData(DataSetCode dataSetCode, const Text& controls, Text* viewData) override;
    HRESULT GetParameterDescription(DataSetCode dataSetCode, std::int32_t parameterId, ParameterTypeClass* typeClass,
                                    Text* description) override;
    HRESULT SetParameterValue(DataSetCode dataSetCode, std::int32_t parameterId, const Text& value,
                              Text* answer) override;
    HRESULT RequestParameterRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                 VariantBool first, VariantBool* accepted) override;
    HRESULT RequestParameterWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                  VariantBool first, VariantBool* accepted) override;
    HRESULT CancelParameterReads(const Text& requester, VariantBool all, VariantBool* done) override;
    HRESULT CancelParameterWrites(const Text& requester, VariantBool all, VariantBool* done) override;
    HRESULT ManageEditSession(DataSetCode dataSetCode, EditSessionAction action, const Text& text,
                              VariantBool* result) override;
    HRESULT GetFunctionId(const Text& functionCall, DataSetCode* dataSetCode) override;
    HRESULT GetViewLayoutDescription(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                     Text* layout) override;

    // IMethodInteraction
    HRESULT RunMethod(const Text& controlKey, const Text& methodName, VariantBool* started) override;
    HRESULT CancelMethod(VariantBool* done) override;
    HRESULT SetMethodResponse(const Text& response, VariantBool* done) override;

    // IObserveUIAccess
    HRESULT GetObserveData(Text* data) override;

private:
    template <typename Value, typename Work>
    HRESULT Answer(const SourceLocation& location, Value* result, const Work& work);
    template <typename Work>
    HRESULT AnswerWhether(const SourceLocation& location, VariantBool* result, const Work& work);
    template <typename Value, typename Work>
    HRESULT AnswerFrame(const SourceLocation& location, Value* result, const Work& work);

    void RefuseWhenReleased(const SourceLocation& location = SourceLocation()) const;
    /// Returns the driver's own description of the device type. It is empty when the driver doesn't know the type.
    CDeviceType FindDeviceType(std::u16string_view name);
    void RegisterUserInterfaces();
    Text GetTemperatureUnit();
    /// Returns whether a method or a test may wait for the user. Until it has ended, the frame's thread must not wait
    /// for the worker, as nobody could answer.
    bool MayNeedUser() const { return m_methodRuns.IsRunning() || m_graphTests.IsTestRunning(); }
    /// Returns whether a valve test would have to wait for the worker.
    bool IsDeviceBusy() const
    {
        return m_methodRuns.IsRunning() || m_transfers.AreAccepted() || m_reports.IsReadingParameters();
    }
    /// Returns whether the worker can print now. If not, the user is told.
    bool CheckPrinting();
    /// Does the same for a document for which the frame's thread waits. Meanwhile, no window of any valve can be used.
    bool CheckWaitingForPrinting(const Text& functionCall);
    bool StartMethod(const Text& controlKey, const Text& methodName);

    std::u16string m_moduleFolder;
    Settings m_settings;
    CBrandingManager m_branding;

    /// Running requests share it.
    std::shared_ptr<CDeviceWorker> m_worker;
    CTransfers m_transfers;
    CGraphTests m_graphTests;
    CMethodRuns m_methodRuns;
    CReports m_reports;
    CParameterAccess m_parameterAccess;
    bool m_isReleased = false;
};
