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

    /// The first command of a parameter and direction is the one that counts.
    void AddCommandForParameter(std::int32_t parameterId, CCommandIdentifier identifier, TransferDirection direction);

    bool HasReadCommand(std::int32_t parameterId) const;
    /// Logs and throws a `CBaseException` when there is none.
    const CCommandIdentifier& GetCommandIdentifierForParameter(std::int32_t parameterId,
                                                               TransferDirection direction) const;

private:
    using Commands = std::map<std::int32_t, CCommandIdentifier>;

    ICommonServices& m_services;
    Commands m_readCommands;
    Commands m_writeCommands;
};
