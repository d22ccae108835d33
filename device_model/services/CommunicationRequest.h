#pragma once

#include <cstdint>
#include <string>

/// One piece of communication outside a transfer.
struct CommunicationRequest
{
    enum class Type : std::int32_t
    {
        ReadParameter = 0,
        WriteParameter = 1,
        ExecuteCommand = 2,
    };

    Type type;
    /// Only for reads and writes.
    std::int32_t parameterId = 0;
    /// Only for a command: `<CommandIdentifier commandNumber='48' commandTransaction='0'/>`.
    std::u16string commandIdentifier{};
};
