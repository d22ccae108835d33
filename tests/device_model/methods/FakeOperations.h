#pragma once

#include "device_model/INameLookup.h"
#include "device_model/methods/IMethod.h"
#include "device_model/methods/IOperations.h"

#include <map>
#include <vector>

/// Knows methods by the name lookup, and only notes that they are run.
class FakeOperations final : public IOperations
{
public:
    explicit FakeOperations(const INameLookup& names) : m_names(names) {}

    void AddMethod(IMethod& method) { m_methods[method.GetId()] = &method; }

    IMethod* GetMethod(std::int32_t methodId) const override
    {
        const auto found = m_methods.find(methodId);
        return found == m_methods.end() ? nullptr : found->second;
    }
    IMethod* GetMethodByName(std::u16string_view name) const override { return GetMethod(m_names.GetIDForName(name)); }

    bool ExecuteMethod(std::int32_t methodId, std::u16string_view) override
    {
        executed.push_back(methodId);
        return true;
    }
    bool ExecuteMethodByName(std::u16string_view, std::u16string_view) override { return false; }
    void UseMethod(std::int32_t, const std::function<void(IMethod&)>&) override {}
    bool IsMethodRunning() const override { return false; }
    bool CloseMethod() override { return false; }
    bool CancelMethod() override { return false; }
    bool SetMethodResponse(std::u16string_view) override { return false; }
    bool CanCancelImmediately() const override { return true; }

    std::vector<std::int32_t> executed;

private:
    const INameLookup& m_names;
    std::map<std::int32_t, IMethod*> m_methods;
};
