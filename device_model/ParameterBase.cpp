#include "device_model/ParameterBase.h"

#include "device_model/IVirtualMemory.h"
#include "platform/threads/Clock.h"

CParameterBase::CParameterBase(ParameterKind kind, IVirtualMemory& memory, std::int32_t id, std::u16string_view name)
    : m_memory(memory), m_name(name), m_kind(kind), m_id(id)
{
}

bool CParameterBase::IsCurrent(std::chrono::seconds maxAge) const
{
    const auto now = std::chrono::floor<std::chrono::seconds>(GetClock().CurrentTime());
    return !m_isPrimary || now - GetTimeStamp() <= maxAge;
}

void CParameterBase::NotifyDescriptionChanged() const
{
    if (m_notifiesChanges)
        m_memory.Notify(UpdateCode::DescriptionChanged, m_id);
}
