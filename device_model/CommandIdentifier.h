#pragma once

#include <cstdint>
#include <vector>

/// Names a parameter, and the value that it must have before a command is sent.
struct ParameterPreset
{
    std::int32_t parameterId;
    std::int32_t value;
};

/// Names a command and one of its transactions, and the values that must be set before it is sent.
struct CCommandIdentifier
{
    std::int32_t commandNumber = -1;
    std::int32_t transactionNumber = -1;

    /// Selects one element of an array: this parameter must have the number of the element. Without an array, the id is
    /// 0.
    ParameterPreset index{0, 0};
    /// These are set before the command reads a parameter, or before it writes one.
    std::vector<ParameterPreset> readPresets{};
    std::vector<ParameterPreset> writePresets{};
};

/// Reads what a device has to say beyond the status of an answer.
inline const CCommandIdentifier ReadAdditionalStatus = {48, 0};
