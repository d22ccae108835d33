#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/VirtualMemory.h"
#include "device_model/methods/ILocalVariableAccess.h"

/// Holds the local variables of one run of a method.
class CMethodVariableVM final : public CVirtualMemory, public ILocalVariableAccess
{
public:
    CMethodVariableVM(ICommonServices& services, std::u16string name);

    /// Adds a variable. If the name is taken, the first variable stays.
    void RegisterParameter(std::unique_ptr<CParameterBase> parameter) override;

    CParameterBase* GetVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetPrimitiveVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetNumericVariable(std::u16string_view name) const override;

private:
    const std::int32_t* FindId(std::u16string_view name) const;

    ICommonServices& m_services;
    std::map<std::u16string_view, std::int32_t> m_ids;
    /// The names of these variables were taken. Their creators may still use them.
    std::vector<std::unique_ptr<CParameterBase>> m_dropped;
};
