#include "framework/DTMStatusImpl.h"

#include "framework/InternalPersistenceAdapter.h"
#include "platform/text/Format.h"
#include "platform/threads/Clock.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "runtime/FdtEnumerationTexts.h"

namespace {

constexpr auto activityNoteInterval = std::chrono::milliseconds(100);

} // namespace

CDTMStatusImpl::CDTMStatusImpl(CDTMStateMachine& stateMachine, IDTMBaseCallback& callback, IControlNotifier& controls,
                               IDTMNotification& notification, CInternalPersistenceAdapter& persistence)
    : m_stateMachine(stateMachine)
    , m_controls(controls)
    , m_notification(notification)
    , m_persistence(persistence)
    , m_callback(&callback)
{
}

void CDTMStatusImpl::SendNote(std::u16string_view attribute, std::u16string_view value)
{
    m_controls.NotifyAllControls(UpdateCode::StatusChanged, Format(u"<DTMInfo %s='%s' />", attribute, value));
}

/// Returns whether the value has changed. Changes are made one at a time, so that the last note names the last value.
template <typename Value>
bool CDTMStatusImpl::Change(std::atomic<Value>& value, Value newValue, std::u16string_view attribute,
                            std::u16string_view text)
{
    const std::lock_guard lock(m_changeLock);
    if (value.exchange(newValue) == newValue)
        return false;
    SendNote(attribute, text);
    return true;
}

DtmState CDTMStatusImpl::GetState() const
{
    return m_stateMachine.GetState();
}

void CDTMStatusImpl::SetState(DtmState state, const Text& note, StateChange change)
{
    if (state == GetState())
        return;
    m_stateMachine.SetState(state, note, change);
    NotifyStatusChanged(StatusChange::State);
}

void CDTMStatusImpl::TellOwner(StatusChange change, bool isTold)
{
    m_toldChanges.at(static_cast<std::size_t>(change)) = isTold;
}

void CDTMStatusImpl::NotifyStatusChanged(StatusChange change)
{
    if (!m_toldChanges.at(static_cast<std::size_t>(change)))
        return;
    const Threading::CScopedLock ownerStays(&m_ownerLock);
    IDTMBaseCallback* const owner = [this] {
        const std::lock_guard lock(m_lock);
        return m_callback;
    }();
    if (owner)
        owner->Callback_OnStatusChanged(change);
}

Fdt::DataSetState CDTMStatusImpl::GetDataSetState() const
{
    return m_dataSetState;
}

void CDTMStatusImpl::SetDataSetState(Fdt::DataSetState state)
{
    if (Change(m_dataSetState, state, u"dataSetState", DataSetStateToString(state)))
        m_persistence.SetDirty();
}

bool CDTMStatusImpl::IsModifiedInDevice() const
{
    return m_isModifiedInDevice;
}

void CDTMStatusImpl::SetIsModifiedInDevice(bool modified)
{
    if (Change(m_isModifiedInDevice, modified, u"modifiedInDevice", CConversions::bool_to_string(modified)))
        m_persistence.SetDirty();
}

void CDTMStatusImpl::SetIsCommunicating(bool communicating)
{
    Change(m_isCommunicating, communicating, u"isCommunicating", CConversions::bool_to_string(communicating));
}

void CDTMStatusImpl::SetIsCommunicating(CommunicationActivity activity)
{
    if (activity != CommunicationActivity::Progress) {
        SetIsCommunicating(activity == CommunicationActivity::Started);
        const std::lock_guard lock(m_lock);
        m_lastActivityNote.reset();
        return;
    }

    m_isCommunicating = true;
    {
        const auto now = GetClock().Now();
        const std::lock_guard lock(m_lock);
        if (m_lastActivityNote && now - *m_lastActivityNote < activityNoteInterval)
            return;
        m_lastActivityNote = now;
    }
    SendNote(u"isCommunicating", CConversions::bool_to_string(true));
}

void CDTMStatusImpl::VerifyCondition(FdtCall call) const
{
    if (!m_stateMachine.IsConditionAllowed(call)) {
        throw CBaseException(SourceLocation(u"CDTMBaseImpl::VerifyCondition"), ErrorCode::RejectedByStateMachine,
                             Format(u"%s [State:%s]", ConditionName(call), StateName(GetState())));
    }
}

void CDTMStatusImpl::VerifyCondition(FrameCall call) const
{
    const DtmState state = GetState();
    if (!IsConditionAllowed(call, state, m_fdtVersion)) {
        throw CBaseException(SourceLocation(u"CDTMBaseImpl::VerifyCondition (outgoing)"),
                             ErrorCode::RejectedByStateMachine,
                             Format(u"%s [State:%s]", ConditionName(call), StateName(state)));
    }
}

bool CDTMStatusImpl::IsBusy() const
{
    return m_isBusy;
}

void CDTMStatusImpl::SetBusy(bool busy)
{
    m_isBusy = busy;
}

Text CDTMStatusImpl::GetTag() const
{
    const std::lock_guard lock(m_lock);
    return m_callback ? m_callback->Callback_GetTag() : m_lastTag;
}

Text CDTMStatusImpl::GetVersionInfo() const
{
    const std::lock_guard lock(m_lock);
    if (!m_callback)
        throw CBaseException(SourceLocation(u"CDTMBaseImpl::GetVersionInfo"), ErrorCode::NotInitialized);
    return m_callback->Callback_GetVersionInfo();
}

void CDTMStatusImpl::Detach()
{
    const Threading::CScopedLock ownerIsFree(&m_ownerLock);
    const std::lock_guard lock(m_lock);
    if (!m_callback)
        return;
    m_lastTag = m_callback->Callback_GetTag();
    m_callback = nullptr;
}

bool CDTMStatusImpl::IsPrivateDialogEnabled() const
{
    return m_isPrivateDialogEnabled;
}

void CDTMStatusImpl::SetPrivateDialogEnabled(bool enabled)
{
    if (Change(m_isPrivateDialogEnabled, enabled, u"isPrivateDialogEnabled", CConversions::bool_to_string(enabled)))
        m_notification.SignalFunctionChanged();
}

Fdt::Version CDTMStatusImpl::GetFdtVersion() const
{
    return m_fdtVersion;
}

void CDTMStatusImpl::SetFdtVersion(Fdt::Version version)
{
    if (m_fdtVersion.exchange(version) != version) {
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), SourceLocation(u"CDTMBaseImpl::SetFdtVersion"),
                        Format(u"Running in %s", FdtVersionToString(version)));
    }
}

Text CDTMStatusImpl::GetSystemTag() const
{
    const std::lock_guard lock(m_lock);
    return m_systemTag;
}

void CDTMStatusImpl::SetSystemTag(const Text& systemTag)
{
    const std::lock_guard lock(m_lock);
    m_systemTag = systemTag;
}

Text CDTMStatusImpl::GetStatusText() const
{
    const std::lock_guard lock(m_lock);
    return m_statusText;
}

void CDTMStatusImpl::SetStatusText(const Text& text)
{
    {
        const std::lock_guard lock(m_lock);
        m_statusText = text;
    }
    NotifyStatusChanged(StatusChange::StatusText);
}

Text CDTMStatusImpl::GetLanguage() const
{
    const std::lock_guard lock(m_lock);
    return m_language;
}

void CDTMStatusImpl::SetLanguage(const Text& language)
{
    const std::lock_guard lock(m_lock);
    m_language = language;
}
