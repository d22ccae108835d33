#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/services/ICommunication.h"

#include <cstdint>

class CCommandAssembler;
class CCommandSelector;
struct CDataExchangeStatus;

/// Communicates with a device whose parameters travel in numbered commands.
class ICommandBasedCommunication : public ICommunication
{
public:
    virtual CCommandAssembler& GetCommandAssembler() = 0;
    virtual CCommandSelector& GetCommandSelector() = 0;

    // These also set the indexes that select the parameter. They throw when no command reads or writes it.

    virtual CCommandIdentifier GetCommandIdentifierForParameterRead(std::int32_t parameterId) = 0;
    virtual CCommandIdentifier GetCommandIdentifierForParameterWrite(std::int32_t parameterId) = 0;

    // These also run the device methods that belong to the command's parameters. They return false when the device
    // refuses.

    virtual bool ExecuteReadCommand(const CCommandIdentifier& identifier) = 0;
    virtual bool ExecuteWriteCommand(const CCommandIdentifier& identifier) = 0;

    /// Returns whether the device has carried out the command, even if it gave a warning.
    virtual bool IsCarriedOut(const CCommandIdentifier& identifier, CDataExchangeStatus status) = 0;
};
