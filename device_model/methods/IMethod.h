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

    // Text keys; empty when there is none.

    virtual std::u16string_view GetLabel() const = 0;
    virtual std::u16string_view GetHelp() const = 0;
    virtual std::u16string_view GetIcon() const = 0;
    virtual std::u16string_view GetButtonText() const = 0;

    virtual bool HasButton() const = 0;

    /// Runs the method. With a parent, it undoes the parent's work and shows its pages in the same place.
    virtual void Execute(std::u16string_view controlKey, IMethod* parent) = 0;
    virtual std::u16string GetControlKey() const = 0;

    // For other threads, during a run.

    virtual void Cancel() = 0;
    /// The user's answer to the page that the method shows.
    virtual void SetResponse(std::u16string_view response) = 0;

    /// Adds a method that runs when this one ends early. Returns false when there are too many.
    virtual bool AddAbortMethod(IMethod& method) = 0;
    virtual bool HasAbortMethods() const = 0;
};
