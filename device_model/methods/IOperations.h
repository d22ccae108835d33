#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

class IMethod;

/// Runs device methods on the caller's thread, one at a time.
///
/// The pages of a method go to the control with this ProgID. If it is empty, they go to all controls.
class IOperations
{
public:
    virtual ~IOperations() = default;

    /// Runs a method and returns when it has ended. If another method is running, this is logged, and nothing happens.
    virtual bool ExecuteMethod(std::int32_t methodId, std::u16string_view controlKey) = 0;
    /// Throws a `CBaseException` when the name is unknown.
    virtual bool ExecuteMethodByName(std::u16string_view name, std::u16string_view controlKey) = 0;
    /// Passes the method to a function, which may use it in another way than an ordinary run (see `DataMethods.h`).
    /// This counts as a run, so others can cancel it, but the caller gets the errors. Nothing happens when there is no
    /// such method.
    virtual void UseMethod(std::int32_t methodId, const std::function<void(IMethod&)>& use) = 0;
    virtual bool IsMethodRunning() const = 0;

    // Other threads call these while a method runs. They return false when none does.

    virtual bool CancelMethod() = 0;
    /// Call it when the instance ends and nobody can answer any more. All waits of the method end at once, but it still
    /// undoes its changes in the device.
    virtual bool CloseMethod() = 0;
    virtual bool SetMethodResponse(std::u16string_view response) = 0;
    /// Returns false when the running method has something to undo.
    virtual bool CanCancelImmediately() const = 0;

    /// Returns null and writes to the log when there is no such method.
    virtual IMethod* GetMethod(std::int32_t methodId) const = 0;
    /// Throws a `CBaseException` when the name is unknown.
    virtual IMethod* GetMethodByName(std::u16string_view name) const = 0;
};
