#include "runtime/Repository.h"

#include "runtime/StreamWrapper.h"

#include <stdexcept>
#include <utility>

CRepository::Items CRepository::CopyItems() const
{
    const std::lock_guard lock(m_lock);
    return m_items;
}

void CRepository::SetItem(std::u16string_view name, const Variant& value)
{
    const std::lock_guard lock(m_lock);
    m_items.insert_or_assign(std::u16string(name), value);
    m_isDirty = true;
}

Variant CRepository::GetItem(std::u16string_view name) const
{
    const std::lock_guard lock(m_lock);
    const auto item = m_items.find(name);
    if (item == m_items.end())
        throw std::runtime_error("CRepository: Item not found");
    return item->second;
}

void CRepository::Save(CStreamWrapper& stream) const
{
    const Items items = CopyItems();
    stream.WriteDWORD(static_cast<std::uint32_t>(items.size()));
    for (const auto& [name, value] : items) {
        stream.WriteString(name);
        stream.WriteVariant(value);
    }
}

void CRepository::Load(CStreamWrapper& stream)
{
    Items items;
    for (std::uint32_t left = stream.ReadDWORD(); left > 0; --left) {
        std::u16string name = stream.ReadString();
        items.insert_or_assign(std::move(name), stream.ReadVariant());
    }
    const std::lock_guard lock(m_lock);
    items.merge(m_items);
    m_items = std::move(items);
    m_isDirty = false;
}
