#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

class IMethod;

/// Runs device methods, one at a time, on the caller's thread.
///
/// The pages of a method go to the control with the given ProgID, or to all controls without one.
class IOperations
{
public:
    virtual ~IOperations() = default;

    /// Returns when the method has ended. A call while another method runs is logged and runs nothing.
    virtual bool ExecuteMethod(std::int32_t methodId, std::u16string_view controlKey) = 0;
    /// Throws a `CBaseException` for an unknown name.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view controlKey) = 0;
    /// Calls the function with the method, to use what it offers besides an ordinary run (`DataMethods.h`). This counts
    /// as a run, so others can cancel it, but errors reach the caller. Nothing happens when there is no such method.
    virtual void UseMethod(std::int32_t methodId, const std::function<void(IMethod&)>& use) = 0;
    virtual bool IsMethodRunning() const = 0;

    // For other threads, while a method runs; false when none does.

    virtual bool CancelMethod() = 0;
    /// For the end of the instance, when nobody answers any more. Ends all waits of the method; it still undoes its
    /// changes in the device.
    virtual bool CloseMethod() = 0;
    virtual bool SetMethodResponse(std::u16string_view response) = 0;
    /// False while the running method has something to undo.
    virtual bool CanCancelImmediately() const = 0;

    /// Null and a log entry when there is none.
    virtual IMethod* GetMethod(std::int32_t methodId) const = 0;
    /// Throws a `CBaseException` for an unknown name.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0;
};
