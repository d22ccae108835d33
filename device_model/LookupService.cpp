#include "device_model/LookupService.h"

#include "platform/text/Format.h"
#include "runtime/BaseException.h"

std::u16string CLookupService::GetNameForID(std::int32_t id) const
{
    const auto found = m_names.find(id);
    return found == m_names.end() ? Format(u"No name for %d", id) : found->second;
}

std::int32_t CLookupService::GetIDForName(std::u16string_view name) const
{
    const auto found = m_ids.find(name);
    if (found == m_ids.end())
        throw CBaseException(Format(u"no id for name %s found", name), Text());
    return found->second;
}

bool CLookupService::HasName(std::u16string_view name) const
{
    return m_ids.contains(name);
}

bool CLookupService::HasID(std::int32_t id) const
{
    return m_names.contains(id);
}

void CLookupService::AddName(std::int32_t id, std::u16string_view name)
{
    m_names.try_emplace(id, name);
    m_ids.try_emplace(std::u16string(name), id);
}

void CLookupService::RemoveName(std::u16string_view name)
{
    const auto found = m_ids.find(name);
    if (found == m_ids.end())
        return;
    m_names.erase(found->second);
    m_ids.erase(found);
}
