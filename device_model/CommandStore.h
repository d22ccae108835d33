#pragma once

#include "device_model/Command.h"
#include "device_model/CommandIdentifier.h"

#include <cstdint>
#include <map>

class ICommonServices;

/// Finds the commands of the device by their numbers. It is filled at the start and only read afterwards.
class CCommandStore
{
public:
    explicit CCommandStore(ICommonServices& services);

    /// Adds a command, which must outlive the store. If the number is taken, the first command stays. The command's
    /// name is its number, and is entered in the lookup.
    void AddCommand(const CCommand& command);
    void AddCommand(const CCommand&&) = delete;
    /// Returns null when there is no such command.
    const CCommand* GetCommand(std::int32_t number) const;
    /// Returns an empty transaction when the command or the transaction is unknown.
    CTransaction GetTransaction(const CCommandIdentifier& identifier) const;
    void RemoveCommand(std::int32_t number);

private:
    ICommonServices& m_services;
    std::map<std::int32_t, const CCommand*> m_commands;
};
