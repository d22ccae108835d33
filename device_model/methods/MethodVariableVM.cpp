#include "device_model/methods/MethodVariableVM.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "device_model/PrimitiveParameter.h"
#include "platform/text/Format.h"

CMethodVariableVM::CMethodVariableVM(ICommonServices& services, std::u16string name)
    : CVirtualMemory(services, std::move(name), DataSetKind::Offline), m_services(services)
{
}

void CMethodVariableVM::RegisterParameter(std::unique_ptr<CParameterBase> parameter)
{
    if (m_ids.emplace(parameter->GetName(), parameter->GetId()).second)
        CVirtualMemory::RegisterParameter(std::move(parameter));
    else
        m_dropped.push_back(std::move(parameter));
}

CParameterBase* CMethodVariableVM::GetVariable(std::u16string_view name) const
{
    const std::int32_t* id = FindId(name);
    return id ? GetParameter(*id) : nullptr;
}

CPrimitiveParameter* CMethodVariableVM::GetPrimitiveVariable(std::u16string_view name) const
{
    const std::int32_t* id = FindId(name);
    return id ? &GetPrimitiveParameter(*id) : nullptr;
}

CPrimitiveParameter* CMethodVariableVM::GetNumericVariable(std::u16string_view name) const
{
    const std::int32_t* id = FindId(name);
    return id ? &GetNumericParameter(*id) : nullptr;
}

const std::int32_t* CMethodVariableVM::FindId(std::u16string_view name) const
{
    const auto found = m_ids.find(name);
    if (found != m_ids.end())
        return &found->second;
    m_services.GetDeviceModelLogger().Log(LogLevel::Error, u"Access violation!",
                                          Format(u"Local variable %s does not exist", name));
    return nullptr;
}
