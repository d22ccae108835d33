#pragma once

#include "device_model/CommandSelector.h"

#include <cstdint>
#include <vector>

/// Says which command reads or writes a parameter.
struct ParameterCommand
{
    std::int32_t parameterId;
    TransferDirection direction;
    CCommandIdentifier identifier;
};

/// Works out from the command tables which commands read and write each parameter. If there are several for one
/// parameter, use the first.
std::vector<ParameterCommand> ListParameterCommands();
