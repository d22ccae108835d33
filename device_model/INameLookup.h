#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Finds the ids of parameters, commands, methods and menus by their names, and the names by the ids.
class INameLookup
{
public:
    virtual ~INameLookup() = default;

    /// Returns "No name for 5" when the id 5 has no name.
    virtual std::u16string GetNameForID(std::int32_t id) const = 0;
    /// Throws a `CBaseException` when the name is unknown.
    virtual std::int32_t GetIDForName(std::u16string_view name) const = 0;
    virtual bool HasName(std::u16string_view name) const = 0;
    virtual bool HasID(std::int32_t id) const = 0;

    /// Adds a name. Names and ids that are already known keep their first entry.
    virtual void AddName(std::int32_t id, std::u16string_view name) = 0;
    virtual void RemoveName(std::u16string_view name) = 0;
};
