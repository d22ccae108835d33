#include "device_model/CommandStore.h"

#include "device_model/ICommonServices.h"
#include "device_model/INameLookup.h"
#include "runtime/Conversions.h"

/// Parameters and commands share the lookup, so commands get ids of their own range.
static std::int32_t GetLookupId(std::int32_t number)
{
    constexpr std::int32_t firstId = 30000;
    return number < firstId - 1 ? firstId + number : number;
}

CCommandStore::CCommandStore(ICommonServices& services) : m_services(services) {}

void CCommandStore::AddCommand(const CCommand& command)
{
    if (!m_commands.emplace(command.number, &command).second)
        return;
    const std::u16string name = CConversions::long_to_string(command.number);
    INameLookup& names = m_services.GetNameLookup();
    if (!names.HasName(name))
        names.AddName(GetLookupId(command.number), name);
}

const CCommand* CCommandStore::GetCommand(std::int32_t number) const
{
    const auto found = m_commands.find(number);
    return found == m_commands.end() ? nullptr : found->second;
}

CTransaction CCommandStore::GetTransaction(const CCommandIdentifier& identifier) const
{
    const CCommand* command = GetCommand(identifier.commandNumber);
    const CTransaction* transaction = command ? command->FindTransaction(identifier.transactionNumber) : nullptr;
    return transaction ? *transaction : CTransaction();
}

void CCommandStore::RemoveCommand(std::int32_t number)
{
    if (m_commands.erase(number) != 0)
        m_services.GetNameLookup().RemoveName(CConversions::long_to_string(number));
}
