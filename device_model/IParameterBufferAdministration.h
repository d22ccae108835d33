#pragma once

/// Lets the user edit a data set. The edit works on a copy of the bytes, which is then applied or thrown away.
class IParameterBufferAdministration
{
public:
    virtual ~IParameterBufferAdministration() = default;

    /// Opens an edit, or restarts an open one.
    virtual void BeginEdit() = 0;
    /// Brings the stored values back and runs the updaters. What waits to be written is given up, too. The edit stays
    /// open. Returns false when no edit is open.
    virtual bool CancelEdit() = 0;
    /// Stores the edited values. The edit stays open. Returns whether there was anything to store.
    virtual bool ApplyEdit() = 0;
    virtual bool HasEditChanges() const = 0;

    // A transfer changes all values or none. While it runs, the data set is saved as it was before.

    virtual void BeginTransfer() = 0;
    /// When the transfer is incomplete, the former values come back. So does the user's edit, unless he has cancelled
    /// it since. What he has entered since stays in any case.
    virtual void EndTransfer(bool isComplete) = 0;

    /// Returns whether an applied edit or a transfer has changed stored values since the last reset.
    virtual bool IsModified() const = 0;
    virtual void ResetModified() = 0;
};
