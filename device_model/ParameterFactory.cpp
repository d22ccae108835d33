#include "device_model/ParameterFactory.h"

#include "device_model/BitEnumParameter.h"
#include "device_model/DateParameter.h"
#include "device_model/EnumParameter.h"
#include "device_model/ICommonServices.h"
#include "device_model/INameLookup.h"
#include "device_model/IVirtualMemory.h"
#include "device_model/ImageParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ParameterGroup.h"
#include "device_model/StringParameter.h"

static std::unique_ptr<CPrimitiveParameter> MakeParameter(IVirtualMemory& memory, const ParameterDefinition& definition)
{
    if (IsEnumeration(definition.type))
        return std::make_unique<CEnumParameter>(memory, definition);
    if (IsBitEnumeration(definition.type))
        return std::make_unique<CBitEnumParameter>(memory, definition);
    switch (GetValueTypeInfo(definition.type).valueClass) {
    case ValueClass::Text:
        return std::make_unique<CStringParameter>(memory, definition);
    case ValueClass::Calendar:
        return std::make_unique<CDateParameter>(memory, definition);
    default:
        return std::make_unique<CNumericParameter>(memory, definition);
    }
}

CParameterFactory::CParameterFactory(IVirtualMemory& memory, ICommonServices* services)
    : m_memory(memory), m_services(services)
{
}

CPrimitiveParameter& CParameterFactory::CreateParameter(const ParameterDefinition& definition)
{
    CPrimitiveParameter& parameter = Register(MakeParameter(m_memory, definition));
    parameter.ApplyDefaultValue();
    parameter.GetValueWrapper().Forget();
    return parameter;
}

CParameterGroup& CParameterFactory::CreateCollectionParameter(const GroupDefinition& definition)
{
    return Register(std::make_unique<CParameterGroup>(ParameterKind::Collection, m_memory, definition));
}

CParameterGroup& CParameterFactory::CreateHARTIndexArray(const GroupDefinition& definition)
{
    return Register(std::make_unique<CParameterGroup>(ParameterKind::IndexArray, m_memory, definition));
}

CImageParameter& CParameterFactory::CreateImageParameter(const ImageDefinition& definition)
{
    return Register(std::make_unique<CImageParameter>(m_memory, definition));
}

template <typename Parameter>
Parameter& CParameterFactory::Register(std::unique_ptr<Parameter> parameter)
{
    Parameter& registered = *parameter;
    m_memory.RegisterParameter(std::move(parameter));
    if (m_services && !registered.GetName().empty())
        m_services->GetNameLookup().AddName(registered.GetId(), registered.GetName());
    return registered;
}
