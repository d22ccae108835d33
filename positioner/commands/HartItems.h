#pragma once

#include "positioner/commands/CommandRows.h"

// Every HART device has these items in its commands.

/// Numbers the members of device variables and dynamic variables. A number means the same in every collection.
enum class Member : std::int32_t
{
    Value = 0,
    Units = 1,
    Classification = 2,
    Quality = 3,
    LimitStatus = 4,
    FamilyStatus = 5,
    UpperSensorLimit = 6,
    LowerSensorLimit = 7,
    MinimumSpan = 8,
    Damping = 9,
    SerialNumber = 10,
    Simulation = 11,
    LoopCurrent = 26,
    LoopAlarmCode = 27,
    LoopFlags = 28,
    PercentOfRange = 29,
    TransferFunction = 30,
    UpperRangeValue = 31,
    LowerRangeValue = 32,
    RangeVariable = 33,
    Scaling = 34,
    AnalogOutput = 35,
    DeviceVariable = 36,
};

enum class DynamicVariable : std::int32_t
{
    Primary = 0,
    Secondary = 1,
    Tertiary = 2,
    Quaternary = 3,
};

constexpr IndexStep Step(auto value)
{
    return static_cast<std::int32_t>(value);
}

/// Makes an item for a member of a dynamic variable. Some members are collections, so there can be several steps.
constexpr CTransactionItem Of(DynamicVariable variable, auto... members)
{
    return {ParameterIds::dynamic_variables, 0, {Step(variable), Step(members)...}};
}

/// Makes an item for a member of a device variable. The parameter `code` selects the variable.
constexpr CTransactionItem OfSelected(std::int32_t code, Member member, std::uint32_t mask = 0)
{
    return {ParameterIds::deviceVariables, mask, {ValueOf(code), Step(member)}};
}
