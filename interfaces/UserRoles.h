#pragma once

#include <cstdint>

/// Combines the roles that the frame gives a user. They decide what he is allowed to see.
enum class UserRoles : std::uint32_t
{
    None = 0,
    Observer = 0x01,
    Operator = 0x02,
    Maintenance = 0x04,
    PlanningEngineer = 0x08,
    OemService = 0x10,
    Administrator = 0x20,
    All = 0x3F,
};

constexpr UserRoles operator|(UserRoles left, UserRoles right)
{
    return static_cast<UserRoles>(static_cast<std::uint32_t>(left) | static_cast<std::uint32_t>(right));
}

constexpr bool HaveCommonRole(UserRoles left, UserRoles right)
{
    return (static_cast<std::uint32_t>(left) & static_cast<std::uint32_t>(right)) != 0;
}
