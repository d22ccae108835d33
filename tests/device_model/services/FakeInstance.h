#pragma once

#include "device_model/services/HartBaseLibraryInterfaces.h"
#include "interfaces/ContainerServices.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "interfaces/InstanceStorage.h"
#include "platform/text/Format.h"
#include "platform/text/Utf8.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

/// Notes what a device model tells its instance, the user interfaces and the user: "progress 50", "error TEXT",
/// "note 551 TEXT", "dialog TEXT", "saved".
class FakeInstance final : public IDTMNotification,
                           public IDTMStatus,
                           public IContainerServices,
                           public IControlNotifier,
                           public IInstanceStorage
{
public:
    std::vector<std::string> events;
    Text pressedButton = u"buttonOk";
    /// Who hears what is meant for one user interface.
    IControlNotifier* control = nullptr;
    bool isCommunicating = false;
    bool isModifiedInDevice = false;
    Fdt::DataSetState dataSetState = Fdt::DataSetState::Default;

    CHartBaseLibraryInterfaces GetInterfaces(IHartAccess& access)
    {
        return {*this, *this, *this, *this, *this, access};
    }

    /// Those that begin so.
    std::vector<std::string> TakeEvents(std::string_view beginning = {})
    {
        std::vector<std::string> taken = std::exchange(events, {});
        std::erase_if(taken, [&](const std::string& event) { return !event.starts_with(beginning); });
        return taken;
    }

    // IDTMNotification
    void SignalError(const Text& message) override { Note("error " + ToUtf8(message)); }
    void SignalProgress(const Text&, std::int32_t percent, bool show) override
    {
        Note("progress " + std::to_string(percent) + (show ? "" : " hidden"));
    }
    void SignalParameterChanged() override {}
    bool SignalSaveRequest() override { return true; }
    void SignalFunctionChanged() override {}
    void SignalFunctionFinished(const Text&, bool) override {}
    void SignalApplicationClosed(const Text&) override {}
    void SignalPreparedToRelease() override {}
    void SignalScanResponse(const Text&, const Text&) override {}
    void SignalOnlineStateChanged(bool) override {}
    void SignalPreparedToReleaseCommunication() override {}
    void SignalUploadFinished(const Text&, bool) override {}
    void SignalDownloadFinished(const Text&, bool) override {}
    void SignalPrint(std::int32_t, bool) override {}
    bool SignalAuditTrailTransaction(bool) override { return true; }
    void SignalAuditTrailEvent(const Text&) override {}
    void SignalItemListResponse(const Text&, const Text&) override {}
    void SignalWriteResponse(const Text&, const Text&) override {}
    void SignalReadResponse(const Text&, const Text&) override {}

    // IDTMStatus
    Fdt::DataSetState GetDataSetState() const override { return dataSetState; }
    void SetDataSetState(Fdt::DataSetState state) override { dataSetState = state; }
    void SetIsCommunicating(bool communicating) override { isCommunicating = communicating; }
    bool IsModifiedInDevice() const override { return isModifiedInDevice; }
    void SetIsModifiedInDevice(bool modified) override { isModifiedInDevice = modified; }
    DtmState GetState() const override { return {}; }
    void SetState(DtmState, const Text&, StateChange) override {}
    void SetIsCommunicating(CommunicationActivity) override {}
    void VerifyCondition(FdtCall) const override {}
    void VerifyCondition(FrameCall) const override {}
    bool IsBusy() const override { return false; }
    void SetBusy(bool) override {}
    Text GetTag() const override { return {}; }
    Text GetSystemTag() const override { return {}; }
    Text GetVersionInfo() const override { return {}; }
    bool IsPrivateDialogEnabled() const override { return true; }
    void SetPrivateDialogEnabled(bool) override {}
    Fdt::Version GetFdtVersion() const override { return {}; }
    Text GetStatusText() const override { return {}; }
    void SetStatusText(const Text&) override {}
    Text GetLanguage() const override { return {}; }

    // IContainerServices
    Text UserDialog(const Text& message) override
    {
        Note("dialog " + ToUtf8(message));
        return Format(u"<FDT><FDTUserMessage resultMessage='%s'/></FDT>", pressedButton);
    }
    bool OpenActiveXRequest(const Text&) override { return false; }
    bool CloseActiveXRequest(const Text&) override { return false; }
    bool LockDataSet() override { return true; }
    bool UnlockDataSet() override { return true; }
    ComPtr<IUnknown> GetDTMForSystemTag(const Text&) override { return {}; }
    bool ReleaseDTMForSystemTag(const Text&) override { return false; }
    bool IsProtocolRequired(const Text&, std::u16string_view) override { return false; }
    std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override { return {}; }
    ComPtr<IFdtContainer> GetFdtContainer() override { return {}; }
    std::vector<Text> GetChildren(const Text&) override { return {}; }
    void DeleteChild(const Text&, const Text&) override {}
    Text CreateChild(const Text&, const Text&) override { return {}; }

    // IControlNotifier
    void NotifyControl(const Text& progId, UpdateCode code, const Text& text) override
    {
        if (control)
            control->NotifyControl(progId, code, text);
    }
    void NotifyAllControls(UpdateCode code, const Text& text) override
    {
        Note("note " + std::to_string(static_cast<int>(code)) + " " + ToUtf8(text));
    }

    // IInstanceStorage
    void Publish() override { Note("saved"); }

private:
    void Note(std::string event) { events.push_back(std::move(event)); }
};
