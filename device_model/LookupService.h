#pragma once

#include "device_model/INameLookup.h"

#include <map>

class CLookupService final : public INameLookup
{
public:
    std::u16string GetNameForID(std::int32_t id) const override;
    std::int32_t GetIDForName(std::u16string_view name) const override;
    bool HasName(std::u16string_view name) const override;
    bool HasID(std::int32_t id) const override;
    void AddName(std::int32_t id, std::u16string_view name) override;
    void RemoveName(std::u16string_view name) override;

private:
    std::map<std::int32_t, std::u16string> m_names;
    std::map<std::u16string, std::int32_t, std::less<>> m_ids;
};
