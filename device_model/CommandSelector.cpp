#include "device_model/CommandSelector.h"

#include "device_model/ICommonServices.h"
#include "device_model/IDeviceModelLogger.h"
#include "platform/text/Format.h"
#include "runtime/BaseException.h"
#include "runtime/LanguageSupport.h"

CCommandSelector::CCommandSelector(ICommonServices& services) : m_services(services) {}

void CCommandSelector::AddCommandForParameter(std::int32_t parameterId, CCommandIdentifier identifier,
                                              TransferDirection direction)
{
    Commands& commands = direction == TransferDirection::Read ? m_readCommands : m_writeCommands;
    commands.try_emplace(parameterId, std::move(identifier));
}

bool CCommandSelector::HasReadCommand(std::int32_t parameterId) const
{
    return m_readCommands.contains(parameterId);
}

const CCommandIdentifier& CCommandSelector::GetCommandIdentifierForParameter(std::int32_t parameterId,
                                                                             TransferDirection direction) const
{
    const bool isRead = direction == TransferDirection::Read;
    const Commands& commands = isRead ? m_readCommands : m_writeCommands;
    const auto found = commands.find(parameterId);
    if (found != commands.end())
        return found->second;

    m_services.GetDeviceModelLogger().Log(LogLevel::Error, Format(isRead ? u"No command to read parameter with ID %d"
                                                                         : u"No command to write parameter with ID %d",
                                                                  parameterId));
    throw CBaseException(GetLanguageText(isRead ? TextKey{u"COMMAND_SELECTOR_NO_COMMAND_READ"}
                                                : TextKey{u"COMMAND_SELECTOR_NO_COMMAND_WRITE"}),
                         Text());
}
