#pragma once

#include "framework/DTMBaseCallback.h"
#include "framework/DTMStateMachine.h"
#include "interfaces/ControlNotifier.h"
#include "interfaces/DTMNotification.h"
#include "interfaces/DTMStatus.h"
#include "runtime/LogicalThreadLock.h"

#include <array>
#include <atomic>
#include <chrono>
#include <mutex>
#include <optional>

class CInternalPersistenceAdapter;

class CDTMStatusImpl : public IDTMStatus
{
public:
    CDTMStatusImpl(CDTMStateMachine& stateMachine, IDTMBaseCallback& callback, IControlNotifier& controls,
                   IDTMNotification& notification, CInternalPersistenceAdapter& persistence);

    DtmState GetState() const override;
    void SetState(DtmState state, const Text& note = {}, StateChange change = StateChange::Checked) override;
    Fdt::DataSetState GetDataSetState() const override;
    void SetDataSetState(Fdt::DataSetState state) override;
    void SetIsCommunicating(CommunicationActivity activity) override;
    void SetIsCommunicating(bool communicating) override;
    void VerifyCondition(FdtCall call) const override;
    void VerifyCondition(FrameCall call) const override;
    bool IsBusy() const override;
    void SetBusy(bool busy) override;
    Text GetTag() const override;
    Text GetSystemTag() const override;
    Text GetVersionInfo() const override;
    bool IsPrivateDialogEnabled() const override;
    void SetPrivateDialogEnabled(bool enabled) override;
    Fdt::Version GetFdtVersion() const override;
    Text GetStatusText() const override;
    void SetStatusText(const Text& text) override;
    bool IsModifiedInDevice() const override;
    void SetIsModifiedInDevice(bool modified) override;
    Text GetLanguage() const override;

    void SetSystemTag(const Text& systemTag);
    void SetLanguage(const Text& language);
    void SetFdtVersion(Fdt::Version version);

    /// Sets whether the concrete DTM is told of a new state or status text. At first, it is told of neither.
    void TellOwner(StatusChange change, bool isTold);

    /// Keeps the current tag and stops calling the concrete DTM.
    void Detach();

private:
    template <typename Value>
    bool Change(std::atomic<Value>& value, Value newValue, std::u16string_view attribute, std::u16string_view text);
    void NotifyStatusChanged(StatusChange change);
    void SendNote(std::u16string_view attribute, std::u16string_view value);

    CDTMStateMachine& m_stateMachine;
    IControlNotifier& m_controls;
    IDTMNotification& m_notification;
    CInternalPersistenceAdapter& m_persistence;

    std::mutex m_changeLock;
    std::atomic<Fdt::DataSetState> m_dataSetState = Fdt::DataSetState::Default;
    std::atomic<Fdt::Version> m_fdtVersion = Fdt::Version::V1_2;
    std::atomic<bool> m_isCommunicating = false;
    std::atomic<bool> m_isBusy = false;
    std::atomic<bool> m_isPrivateDialogEnabled = false;
    std::atomic<bool> m_isModifiedInDevice = false;

    /// Tells for each kind of change whether the concrete DTM is told of it.
    std::array<std::atomic<bool>, 7> m_toldChanges{};
    /// This is held while the concrete DTM is called, so that the DTM can't be destroyed meanwhile.
    Threading::CLogicalThreadLock m_ownerLock;
    mutable std::mutex m_lock;
    IDTMBaseCallback* m_callback;
    Text m_lastTag;
    Text m_systemTag;
    Text m_statusText = u"";
    Text m_language;
    std::optional<std::chrono::milliseconds> m_lastActivityNote;
};
