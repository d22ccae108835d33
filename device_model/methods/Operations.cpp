#include "device_model/methods/Operations.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/INameLookup.h"
#include "device_model/methods/MethodStore.h"

bool COperations::ExecuteMethod(std::int32_t methodId, std::u16string_view controlKey)
{
    if (IsMethodRunning())
        LogNestedCall(controlKey);
    else
        UseMethod(methodId, [&](IMethod& method) { method.Execute(controlKey, nullptr); });
    return true;
}

bool COperations::ExecuteMethodByName(std::u16string_view name, std::u16string_view controlKey)
{
    return ExecuteMethod(m_services.GetNameLookup().GetIDForName(name), controlKey);
}

void COperations::UseMethod(std::int32_t methodId, const std::function<void(IMethod&)>& use)
{
    IMethod* method = m_methods.GetMethod(methodId);
    if (!method)
        return;
    struct RunningMark
    {
        std::atomic<IMethod*>& method;
        ~RunningMark() { method = nullptr; }
    };
    m_isClosing.Reset();
    method->ForgetCancel();
    m_runningMethod = method;
    const RunningMark mark{m_runningMethod};
    use(*method);
}

bool COperations::CancelMethod()
{
    if (IMethod* method = m_runningMethod) {
        method->Cancel();
        return true;
    }
    m_services.GetDeviceModelLogger().Log(LogLevel::Warning, u"Corruption in Method Layer",
                                          u"There is a cancel but no method is running.");
    return false;
}

bool COperations::CloseMethod()
{
    if (!IsMethodRunning())
        return false;
    m_isClosing.Set();
    return true;
}

bool COperations::SetMethodResponse(std::u16string_view response)
{
    if (IMethod* method = m_runningMethod) {
        method->SetResponse(response);
        return true;
    }
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"There was a response for a method which is not running",
                                          response);
    return false;
}

bool COperations::CanCancelImmediately() const
{
    const IMethod* method = m_runningMethod;
    return !method || !method->HasAbortMethods();
}

IMethod* COperations::GetMethod(std::int32_t methodId) const
{
    return m_methods.GetMethod(methodId);
}

IMethod* COperations::GetMethodByName(std::u16string_view name) const
{
    return GetMethod(m_services.GetNameLookup().GetIDForName(name));
}

void COperations::LogNestedCall(std::u16string_view controlKey)
{
    // Methods that belong to a transfer have no control.
    if (controlKey.empty())
        m_services.GetDeviceModelLogger().Log(
            LogLevel::Warning, u"Possible endless recursion in Method Layer. The Method is not executed!",
            u"There is a method call while another method is running. This is probably an Action which is calling "
            u"another action");
    else
        m_services.GetDeviceModelLogger().Log(
            LogLevel::Error, u"Possible Corruption in Method Layer.",
            u"There is a method call while another method is running. The Method is not executed!");
}
