#pragma once

#include "framework/DTMBaseCallback.h"
#include "framework/DTMBaseImpl.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/fdt/Dtm.h"
#include "interfaces/fdt/DtmActiveXInformation.h"
#include "interfaces/fdt/DtmChannel.h"
#include "interfaces/fdt/DtmInformation.h"
#include "interfaces/fdt/DtmInformation2.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/fdt/FdtEvents.h"
#include "interfaces/fdt/PersistStreamInit.h"
#include "runtime/ErrorCode.h"
#include "runtime/SourceLocation.h"

#include <memory>

class CXMLTagFilter;

/// Tells how the frame learns that it may release an instance.
enum class ReleaseStrategy
{
    /// The frame is told within the call in which it asked.
    AtOnce,
    /// The frame is told by a message on its own thread. Controls that ask to be closed are closed in the same way.
    ByMessage,
    OnThread,
};

/// Implements the generic DTM. It answers the frame and the user interfaces, and asks the concrete DTM that derives
/// from it for everything that depends on the device.
///
/// No call lets an exception out. When a call of the frame is refused or fails, it still succeeds, with a negative or
/// empty result; the log says why. All calls come on the frame's thread.
class CDTMBase : public IDtm,
                 public IDtmActiveXInformation,
                 public IDTMBaseServices,
                 public IDtmInformation,
                 public IDtmParameter,
                 public IFdtEvents,
                 public IDtmChannel,
                 public IDtmInformation2,
                 public IPersistStreamInit,
                 public IDTMBaseCallback
{
public:
    /// Returns whether the instance can be used.
    bool Initialize();
    /// The object that is created for the frame must call it before its destruction begins, or as its first step.
    void Terminate() noexcept;

    /// Sets the version of FDT that the frame uses. It is 1.2 at first.
    void SetFdtVersion(Fdt::Version version) { m_impl->GetStatus().SetFdtVersion(version); }

    void SetReleaseStrategy(ReleaseStrategy strategy) { m_releaseStrategy = strategy; }

    // These parts live as long as the instance.
    IDTMStatus& GetStatus() { return m_impl->GetStatus(); }
    IDTMNotification& GetNotification() { return m_impl->GetNotification(); }
    IContainerServices& GetContainerServices() { return m_impl->GetContainerServices(); }
    IFdtInterfaceAccess& GetInterfaceAccess() { return m_impl->GetFrameInterfaces(); }
    CDTMStateMachine& GetStateMachine() { return m_impl->GetStateMachine(); }
    CPersistenceManager& GetPersistenceManager() { return m_impl->GetPersistenceManager(); }
    CDeviceType& GetDeviceType() { return m_impl->GetDeviceType(); }
    CUserInfo& GetUserInfo() { return m_impl->GetUserInfo(); }
    CUIManager& GetUIManager() { return m_impl->GetUIManager(); }
    CFunctionManager& GetFunctionManager() { return m_impl->GetFunctionManager(); }
    CDTMParameterDocument& GetParameterDocument() { return m_impl->GetParameterDocument(); }
    CChannelDictionary& GetChannels() { return m_impl->GetChannels(); }

    /// Locks the data set, publishes the instance and unlocks it again. Does nothing when the frame refuses the lock.
    void PublishDataSet();

    // IDtm
    HRESULT Environment(const Text& systemTag, IFdtContainer* container, VariantBool* result) override;
    HRESULT InitNew(const Text& deviceType, VariantBool* result) override;
    HRESULT Config(const Text& userInformation, VariantBool* result) override;
    HRESULT SetCommunication(IFdtCommunication* communication, VariantBool* result) override;
    HRESULT PrepareToRelease(VariantBool* result) override;
    HRESULT PrepareToReleaseCommunication(VariantBool* result) override;
    HRESULT ReleaseCommunication(VariantBool* result) override;
    HRESULT PrepareToDelete(VariantBool* result) override;
    HRESULT SetLanguage(std::int32_t languageId, VariantBool* result) override;
    HRESULT GetFunctions(const Text& operationPhase, Text* functions) override;
    HRESULT InvokeFunctionRequest(const Text& invokeId, const Text& functionCall, VariantBool* result) override;
    HRESULT PrivateDialogEnabled(VariantBool enabled, VariantBool* result) override;

    // IPersistStreamInit
    HRESULT GetClassID(Guid* classId) override;
    HRESULT IsDirty() override;
    HRESULT Load(IStream* stream) override;
    HRESULT Save(IStream* stream, bool clearDirty) override;
    HRESULT GetSizeMax(std::uint64_t* size) override;
    HRESULT InitNew() override;

    // IDtmParameter
    HRESULT GetParameters(const Text& parameterPath, Text* parameters) override;
    HRESULT SetParameters(const Text& parameterPath, const Text& parameters, VariantBool* result) override;

    // IDtmChannel
    HRESULT GetChannels(ComPtr<IFdtChannelCollection>* channels) override;

    // IDtmActiveXInformation
    HRESULT GetActiveXGuid(const Text& functionCall, Text* classId) override;
    HRESULT GetActiveXProgId(const Text& functionCall, Text* progId) override;

    // IDtmInformation, IDtmInformation2
    HRESULT GetInformation(Text* information) override;
    HRESULT GetDeviceIdentificationInformation(const Text& deviceType, const Text& protocolId,
                                               Text* information) override;

    // IFdtEvents
    HRESULT OnChildParameterChanged(const Text& systemTag) override;
    HRESULT OnParameterChanged(const Text& systemTag, const Text& parameter) override;
    HRESULT OnLockDataSet(const Text& systemTag, const Text& userName) override;
    HRESULT OnUnlockDataSet(const Text& systemTag, const Text& userName, VariantBool* result) override;

    // IDTMBaseServices
    HRESULT CloseRequest(const Text& invokeId) override;
    HRESULT GetText(const Text& key, Text* text) override;
    HRESULT LockDataSet(VariantBool* locked) override;
    HRESULT UnlockDataSet(VariantBool* unlocked) override;
    HRESULT GetVersionInfo(Text* versionInformation) override;
    HRESULT GetDTMInfo(Text* information) override;
    HRESULT GetProperty(const Text& name, Variant* value) override;
    HRESULT SetProperty(const Text& name, const Variant& value, VariantBool* accepted) override;
    HRESULT RegisterActiveXControl(const Text& key, const Text& invokeId, IDtmActiveXControl* control,
                                   VariantBool lockDataSet, VariantBool* registered) override;
    HRESULT UnregisterActiveXControl(const Text& invokeId, VariantBool unlockDataSet, VariantBool* done) override;

protected:
    CDTMBase();
    ~CDTMBase() override;

    /// Returns what `GetDTMInfo` tells about the device. A concrete DTM may override it.
    virtual Text GetDeviceDescription() const { return u""; }
    /// A concrete DTM may return a collection of its own for its channels. Null stands for the usual one.
    virtual ComPtr<CChannelDictionary> OnCreateChannelCollection() { return nullptr; }

    /// Threads that may outlive the instance use this.
    const std::shared_ptr<CDTMBaseImpl>& ShareParts() const { return m_impl; }

private:
    using Filter = std::u16string (CXMLTagFilter::*)(std::u16string_view xml) const;

    void Trace(const SourceLocation& location, std::u16string_view message = {},
               std::u16string_view details = {}) const;
    template <typename Value, typename Work>
    HRESULT Answer(const SourceLocation& location, Value* result, const Work& work);
    template <typename Work>
    HRESULT AnswerWhether(const SourceLocation& location, VariantBool* result, const Work& work);
    template <typename Work>
    HRESULT AnswerResult(const SourceLocation& location, const Work& work);
    template <typename Work>
    HRESULT AnswerWithError(const SourceLocation& location, const Work& work);

    void RefuseWhenBusy(const SourceLocation& location = SourceLocation());
    void RefuseWhenReleased(const SourceLocation& location = SourceLocation()) const;
    void CompleteRelease();
    void SignalErrorText(ErrorCode code);
    void FitToFrame(Text& document, Filter filter, const SourceLocation& location);
    void RepairDeviceType();
    Text BuildInformationXml();

    std::shared_ptr<CDTMBaseImpl> m_impl;
    ReleaseStrategy m_releaseStrategy = ReleaseStrategy::OnThread;
};
