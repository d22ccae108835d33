#include "device_model/services/ChangedValues.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/PrimitiveParameter.h"

CChangedValues::CChangedValues(IVirtualMemory& memory, std::optional<std::int32_t> writtenId) : m_memory(memory)
{
    for (const std::int32_t id : memory.GetRegisteredParameterIds()) {
        CPrimitiveParameter* parameter = memory.FindPrimitiveParameter(id);
        if (!parameter)
            continue;
        const CValueWrapper& value = parameter->GetValueWrapper();
        const bool isApplied = id == writtenId || value.GetOrigin() == ValueOrigin::Changed;
        if (isApplied || !value.IsEditUnchanged())
            m_values.push_back(
                {*parameter, isApplied, value.GetBytes(ImageView::Stored), value.GetBytes(ImageView::Working)});
    }
}

CChangedValues::~CChangedValues()
{
    for (const Value& value : m_values) {
        if (!Restore(value))
            continue;
        value.parameter.RunUpdaters();
        m_memory.Notify(UpdateCode::ValueRefreshed, value.parameter.GetId());
    }
}

/// Returns whether a read had overwritten the value. If the user has edited the value since then, his edit stays.
bool CChangedValues::Restore(const Value& value)
{
    const CAutoLock lock(m_memory.GetLock());
    CValueWrapper& current = value.parameter.GetValueWrapper();
    const bool isTypedAnew = !current.IsEditUnchanged();
    // Requests send the stored value. Unless the change was applied, that stays the device's own.
    const bool wasApplied = value.isApplied && current.SetBytes(value.stored, ImageView::Stored);
    const bool wasTyped = !isTypedAnew && current.SetBytes(value.working, ImageView::Working);
    return wasApplied || wasTyped;
}
