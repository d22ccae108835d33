#pragma once

#include "device_model/ParameterBase.h"
#include "device_model/VirtualMemory.h"
#include "device_model/methods/ILocalVariableAccess.h"

/// The local variables of one run of a method.
class CMethodVariableVM final : public CVirtualMemory, public ILocalVariableAccess
{
public:
    CMethodVariableVM(ICommonServices& services, std::u16string name);

    /// A name that exists already keeps its first variable.
    void RegisterParameter(std::unique_ptr<CParameterBase> parameter) override;

    CParameterBase* GetVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetPrimitiveVariable(std::u16string_view name) const override;
    CPrimitiveParameter* GetNumericVariable(std::u16string_view name) const override;

private:
    const std::int32_t* FindId(std::u16string_view name) const;

    ICommonServices& m_services;
    std::map<std::u16string_view, std::int32_t> m_ids;
    /// Variables whose name was taken. Their creators may still hold them.
    std::vector<std::unique_ptr<CParameterBase>> m_dropped;
};
