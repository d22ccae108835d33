#include "positioner/CommandInitializer.h"

#include "device_model/CommandAssembler.h"
#include "positioner/commands/CommandTables.h"
#include "positioner/commands/ParameterCommands.h"
#include "runtime/BaseException.h"

void CCommandInitializer::Initialize()
try {
    for (const CommandTable* table : deviceCommands) {
        for (const CommandDefinition& definition : *table)
            m_assembler.GetCommandStore().AddCommand(definition.command);
    }
    for (const ParameterCommand& entry : ListParameterCommands())
        m_selector.AddCommandForParameter(entry.parameterId, entry.identifier, entry.direction);
} catch (...) {
    LogCurrentException(u"");
}
