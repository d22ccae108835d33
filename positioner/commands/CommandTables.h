#pragma once

#include "device_model/Command.h"

#include <array>
#include <cstdint>
#include <span>

/// Says whether a command can be used to read or write its parameters.
enum class CommandUse : std::uint8_t
{
    /// Only device methods and services send the command.
    Action,
    Read,
    Write,
};

struct CommandDefinition
{
    CCommand command;
    /// There is one use for each transaction.
    std::array<CommandUse, 2> uses{};
};

using CommandTable = std::span<const CommandDefinition>;

// If several commands read or write a parameter, the first one is used.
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
