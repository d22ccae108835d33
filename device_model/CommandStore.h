#pragma once

#include "device_model/Command.h"
#include "device_model/CommandIdentifier.h"

#include <cstdint>
#include <map>

class ICommonServices;

/// The commands of the device by their numbers. It is filled at the start and only read afterwards.
class CCommandStore
{
public:
    explicit CCommandStore(ICommonServices& services);

    /// The first command of a number stays. Its name, which is its number, is entered in the lookup.
    /// The command must outlive the store.
    void AddCommand(const CCommand& command);
    void AddCommand(const CCommand&&) = delete;
    /// Null when there is none.
    const CCommand* GetCommand(std::int32_t number) const;
    /// An unknown one has no items.
    CTransaction GetTransaction(const CCommandIdentifier& identifier) const;
    void RemoveCommand(std::int32_t number);

private:
    ICommonServices& m_services;
    std::map<std::int32_t, const CCommand*> m_commands;
};
