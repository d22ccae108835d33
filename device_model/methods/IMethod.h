#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Represents a procedure of the device, such as a calibration, a reset or a self test.
class IMethod
{
public:
    virtual ~IMethod() = default;

    virtual std::int32_t GetId() const = 0;
    virtual std::u16string_view GetName() const = 0;

    // These return text keys, or nothing when there is no text.

    virtual std::u16string_view GetLabel() const = 0;
    virtual std::u16string_view GetHelp() const = 0;
    virtual std::u16string_view GetIcon() const = 0;
    virtual std::u16string_view GetButtonText() const = 0;

    virtual bool HasButton() const = 0;

    /// Runs the method. If there is a parent, this method undoes the parent's work and shows its pages in the same
    /// control.
    virtual void Execute(std::u16string_view controlKey, IMethod* parent) = 0;
    virtual std::u16string GetControlKey() const = 0;

    /// Forgets the cancel of the former run. Call it before other threads can reach the next one.
    virtual void ForgetCancel() = 0;

    // Other threads call these during a run.

    /// Call it when the user has left. His control hears of the end at once, and gets no more pages.
    virtual void Cancel() = 0;
    /// Passes on the user's answer to the page that the method shows.
    virtual void SetResponse(std::u16string_view response) = 0;

    /// Adds a method that runs if this one ends early. Returns false when there are too many.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;
};
