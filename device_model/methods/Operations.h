#pragma once

#include "device_model/methods/IOperations.h"
#include "platform/threads/Event.h"

#include <atomic>

class CMethodStore;
class ICommonServices;

class COperations final : public IOperations
{
public:
    COperations(ICommonServices& services, const CMethodStore& methods) : m_services(services), m_methods(methods) {}

    bool ExecuteMethod(std::int32_t methodId, std::u16string_view controlKey) override;
    bool ExecuteMethodByName(std::u16string_view name, std::u16string_view controlKey) override;
    void UseMethod(std::int32_t methodId, const std::function<void(IMethod&)>& use) override;
    bool IsMethodRunning() const override { return m_runningMethod != nullptr; }

    bool CancelMethod() override;
    bool CloseMethod() override;
    bool SetMethodResponse(std::u16string_view response) override;
    bool CanCancelImmediately() const override;

    IMethod* GetMethod(std::int32_t methodId) const override;
    IMethod* GetMethodByName(std::u16string_view name) const override;

    /// Returns a signal that is set when the running method must end.
    Threading::Waitable& GetClosingSignal() { return m_isClosing; }

private:
    void LogNestedCall(std::u16string_view controlKey);

    ICommonServices& m_services;
    const CMethodStore& m_methods;
    /// Other threads cancel the method and answer its pages while it runs.
    std::atomic<IMethod*> m_runningMethod = nullptr;
    Threading::CEvent m_isClosing{Threading::CEvent::Mode::ManualReset};
};
