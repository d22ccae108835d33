#include "runtime/Repository.h"

#include "runtime/StreamWrapper.h"

#include <stdexcept>
#include <utility>

void CRepository::SetItem(std::u16string_view name, const Variant& value)
{
    m_items.insert_or_assign(std::u16string(name), value);
    m_isDirty = true;
}

Variant CRepository::GetItem(std::u16string_view name) const
{
    const auto item = m_items.find(name);
    if (item == m_items.end())
        throw std::runtime_error("CRepository: Item not found");
    return item->second;
}

void CRepository::Save(CStreamWrapper& stream) const
{
    stream.WriteDWORD(static_cast<std::uint32_t>(m_items.size()));
    for (const auto& [name, value] : m_items) {
        stream.WriteString(name);
        stream.WriteVariant(value);
    }
}

void CRepository::Load(CStreamWrapper& stream)
{
    auto items = m_items;
    for (std::uint32_t left = stream.ReadDWORD(); left > 0; --left) {
        std::u16string name = stream.ReadString();
        items.insert_or_assign(std::move(name), stream.ReadVariant());
    }
    m_items = std::move(items);
    m_isDirty = false;
}
