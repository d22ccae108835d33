#pragma once

#include "interfaces/DtmState.h"
#include "interfaces/FdtCondition.h"
#include "interfaces/FdtEnumerations.h"
#include "platform/text/Text.h"

#include <cstdint>

enum class CommunicationActivity : std::int32_t
{
    Stopped = 1,
    Started = 2,
    Progress = 3,
};

enum class StateChange : std::uint8_t
{
    /// The change is refused when the transition is not allowed.
    Checked,
    Forced,
};

/// Holds the state and the properties of an instance. Any thread may use it.
///
/// The user interfaces are told of every change of a value that they show.
class IDTMStatus
{
public:
    virtual ~IDTMStatus() = default;

    virtual DtmState GetState() const = 0;
    /// The note tells the state observers why a connection ended.
    virtual void SetState(DtmState state, const Text& note = {}, StateChange change = StateChange::Checked) = 0;
    virtual Fdt::DataSetState GetDataSetState() const = 0;
    virtual void SetDataSetState(Fdt::DataSetState state) = 0;

    virtual void SetIsCommunicating(CommunicationActivity activity) = 0;
    virtual void SetIsCommunicating(bool communicating) = 0;

    /// Throws when the call is not allowed in the current state.
    virtual void VerifyCondition(FdtCall call) const = 0;
    virtual void VerifyCondition(FrameCall call) const = 0;

    /// While an instance is busy, it refuses to be released.
    virtual bool IsBusy() const = 0;
    virtual void SetBusy(bool busy) = 0;

    virtual Text GetTag() const = 0;
    /// Returns the frame's name for the instance.
    virtual Text GetSystemTag() const = 0;
    virtual Text GetVersionInfo() const = 0;

    /// Returns whether the frame allows the instance to show dialogs of its own.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual void SetPrivateDialogEnabled(bool enabled) = 0;

    virtual Fdt::Version GetFdtVersion() const = 0;
    virtual Text GetStatusText() const = 0;
    virtual void SetStatusText(const Text& text) = 0;

    /// Returns whether the device holds changes that the data set lacks.
    virtual bool IsModifiedInDevice() const = 0;
    virtual void SetIsModifiedInDevice(bool modified) = 0;

    /// Returns the language's number as a text. "1033" is English.
    virtual Text GetLanguage() const = 0;
};
