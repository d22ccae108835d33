#include "device_model/services/ChangedValues.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"

CChangedValues::CChangedValues(IVirtualMemory& memory, std::int32_t parameterId) : m_memory(memory)
{
    for (const std::int32_t id : memory.GetRegisteredParameterIds()) {
        if (memory.FindParameter(id)->GetKind() != ParameterKind::Primitive)
            continue;
        CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(id);
        const CValueWrapper& value = parameter.GetValueWrapper();
        if (id == parameterId || value.GetOrigin() == ValueOrigin::Changed || !value.IsEditUnchanged())
            m_values.push_back({parameter, value.GetBytes(ImageView::Stored), value.GetBytes(ImageView::Working)});
    }
}

CChangedValues::~CChangedValues()
{
    for (const auto& [parameter, stored, working] : m_values) {
        const bool wasOverwritten = parameter.GetValueWrapper().SetBytes(stored, ImageView::Stored) |
                                    parameter.GetValueWrapper().SetBytes(working, ImageView::Working);
        if (!wasOverwritten)
            continue;
        parameter.RunUpdaters();
        m_memory.Notify(UpdateCode::ValueInvalidated, parameter.GetId());
    }
}
