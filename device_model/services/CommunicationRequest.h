#pragma once

#include <cstdint>
#include <string>

/// Describes one read, write or command outside a transfer.
struct CommunicationRequest
{
    enum class Type : std::int32_t
    {
        ReadParameter = 0,
        WriteParameter = 1,
        ExecuteCommand = 2,
    };

    Type type;
    /// Only reads and writes need it.
    std::int32_t parameterId = 0;
    /// Only a command needs it: `<CommandIdentifier commandNumber='48' commandTransaction='0'/>`.
    std::u16string commandIdentifier{};
};
