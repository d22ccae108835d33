#pragma once

#include "device_model/CommandSelector.h"

#include <cstdint>
#include <vector>

/// A command that transfers a parameter.
struct ParameterCommand
{
    std::int32_t parameterId;
    TransferDirection direction;
    CCommandIdentifier identifier;
};

/// Lists them all from the command tables, with an element of an array once for each index that selects it. Where a
/// parameter has several, the first is the one to use.
std::vector<ParameterCommand> ListParameterCommands();
