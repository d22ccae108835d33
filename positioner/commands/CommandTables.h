#pragma once

#include "device_model/Command.h"

#include <array>
#include <cstdint>
#include <span>

/// What an exchange does for the parameters that it carries.
enum class CommandUse : std::uint8_t
{
    /// Nothing on its own: only device methods and services send it.
    Action,
    Read,
    Write,
};

struct CommandDefinition
{
    CCommand command;
    /// Of each transaction.
    std::array<CommandUse, 2> uses{};
};

using CommandTable = std::span<const CommandDefinition>;

// Where several commands read a parameter, the first of them is used.
extern const CommandTable universalCommands;
extern const CommandTable commonPracticeCommands;
extern const CommandTable configurationCommands;
extern const CommandTable testModeCommands;
extern const CommandTable diagnosticCommands;
extern const CommandTable statusMapCommands;

inline constexpr const CommandTable* deviceCommands[] = {
    &universalCommands, &commonPracticeCommands, &configurationCommands,
    &testModeCommands,  &diagnosticCommands,     &statusMapCommands,
};
