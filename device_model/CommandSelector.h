#pragma once

#include "device_model/CommandIdentifier.h"

#include <cstdint>
#include <map>

class ICommonServices;

enum class TransferDirection : std::uint8_t
{
    Read,
    Write,
};

/// Tells which command reads or writes a parameter. It is filled at the start and only read afterwards.
class CCommandSelector
{
public:
    explicit CCommandSelector(ICommonServices& services);

    /// Only the first command for a parameter and a direction counts. Later ones are ignored.
    void AddCommandForParameter(std::int32_t parameterId, CCommandIdentifier identifier, TransferDirection direction);

    bool HasReadCommand(std::int32_t parameterId) const;
    /// Writes to the log and throws a `CBaseException` when there is no such command.
    const CCommandIdentifier& GetCommandIdentifierForParameter(std::int32_t parameterId,
                                                               TransferDirection direction) const;

private:
    using Commands = std::map<std::int32_t, CCommandIdentifier>;

    ICommonServices& m_services;
    Commands m_readCommands;
    Commands m_writeCommands;
};
