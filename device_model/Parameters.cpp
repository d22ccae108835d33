#include "device_model/Parameters.h"

#include "device_model/IVirtualMemory.h"
#include "platform/text/Utf8.h"
#include "runtime/LanguageSupport.h"

#include <algorithm>
#include <stdexcept>

[[noreturn]] static void ThrowUnknownMemory()
{
    throw std::runtime_error(ToUtf8(GetLanguageText(TextKey{u"UNKNOWN_VIRTUAL_MEMORY"})));
}

bool CParameters::AddVirtualMemory(IVirtualMemory& memory, DataSetId id)
{
    if (!m_memories.emplace(id, &memory).second)
        return false;
    memory.SetOwner(*this, id);
    return true;
}

IVirtualMemory& CParameters::GetVirtualMemory(DataSetId id) const
{
    const auto found = m_memories.find(id);
    if (found == m_memories.end())
        ThrowUnknownMemory();
    return *found->second;
}

void CParameters::SetActiveVirtualMemory(DataSetId id)
{
    m_active = &GetVirtualMemory(id);
}

void CParameters::SelectVirtualMemory(const IVirtualMemory& memory)
{
    const auto hasSameName = [&](const auto& entry) { return entry.second->GetName() == memory.GetName(); };
    const auto found = std::ranges::find_if(m_memories, hasSameName);
    if (found == m_memories.end())
        ThrowUnknownMemory();
    m_active = found->second;
}

IVirtualMemory& CParameters::GetActiveVirtualMemory() const
{
    IVirtualMemory* active = m_active;
    if (!active)
        ThrowUnknownMemory();
    return *active;
}

DataSetId CParameters::GetActiveDataSetId() const
{
    return GetActiveVirtualMemory().GetDataSetId();
}

bool CParameters::IsModified(DataSetId id) const
{
    return GetVirtualMemory(id).IsModified();
}
