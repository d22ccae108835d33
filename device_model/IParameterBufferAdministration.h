#pragma once

/// Edits of a data set: they go to a copy of its bytes, which is then applied or thrown away.
class IParameterBufferAdministration
{
public:
    virtual ~IParameterBufferAdministration() = default;

    /// Opens an edit, or restarts an open one.
    virtual void BeginEdit() = 0;
    /// Brings the stored values back and runs the updaters. The edit stays open. False when there is none.
    virtual bool CancelEdit() = 0;
    /// Stores the edited values. The edit stays open. Returns whether anything changed.
    virtual bool ApplyEdit() = 0;
    virtual bool HasEditChanges() const = 0;

    // A transfer changes all its values, or none. Until it ends, the data set is saved as it was before.

    virtual void BeginTransfer() = 0;
    /// An incomplete one restores the former values and their edit.
    virtual void EndTransfer(bool isComplete) = 0;

    /// Whether an applied edit or a transfer has changed stored values since the last reset.
    virtual bool IsModified() const = 0;
    virtual void ResetModified() = 0;
};
