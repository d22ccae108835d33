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
    /// Refused when the transition is not allowed.
    Checked,
    Forced,
};

/// What the rest of the core needs to know of an instance at any moment, on any thread.
///
/// The user interfaces are told of every change of a value that they show.
class IDTMStatus
{
public:
    virtual ~IDTMStatus() = default;

    virtual DtmState GetState() const = 0;
    /// The note is for the state observers: why a connection ended.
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
    /// The frame's name for the instance.
    virtual Text GetSystemTag() const = 0;
    virtual Text GetVersionInfo() const = 0;

    /// Whether the frame allows the instance dialogs of its own.
    virtual bool IsPrivateDialogEnabled() const = 0;
    virtual void SetPrivateDialogEnabled(bool enabled) = 0;

    virtual Fdt::Version GetFdtVersion() const = 0;
    virtual Text GetStatusText() const = 0;
    virtual void SetStatusText(const Text& text) = 0;

    /// Whether the device holds changes that the data set lacks.
    virtual bool IsModifiedInDevice() const = 0;
    virtual void SetIsModifiedInDevice(bool modified) = 0;

    /// The language's number as a text; "1033" is English.
    virtual Text GetLanguage() const = 0;
};
