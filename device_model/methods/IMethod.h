#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// A procedure of the device: a calibration, a reset, a self test.
class IMethod
{
public:
    virtual ~IMethod() = default;

    virtual std::int32_t GetId() const = 0;
    virtual std::u16string_view GetName() const = 0;
    /// Text keys.
    virtual std::u16string_view GetLabel() const = 0;
    virtual std::u16string_view GetHelp() const = 0;

    /// One run, from beginning to end. With a parent, it undoes what the parent did, and shows its pages where the
    /// parent shows them.
    virtual void Execute(std::u16string_view controlKey, IMethod* parent) = 0;
    virtual std::u16string GetControlKey() const = 0;

    // For other threads, during a run.

    virtual void Cancel() = 0;
    /// The user's answer to the page that the method shows.
    virtual void SetResponse(std::u16string_view response) = 0;

    /// Runs after this run when it doesn't end well. False when there are too many.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;
};
