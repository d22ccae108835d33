#include "device_model/CommandAssembler.h"
#include "device_model/services/IHARTCommunication.h"
#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// The map holds the category of each condition that the device reports. It is sent in two transactions.
constexpr std::int32_t lastCategory = statusmap_variable_000 + 87;

void ReadMap(CHARTBuiltInLibrary& library)
{
    library.SendOrAbort(523, 0);
    library.SendOrAbort(523, 1);
}

std::vector<std::int32_t> ListChosenCategories(const IVirtualMemory& dataSet)
{
    std::vector<std::int32_t> ids = dataSet.GetEditedParameterIds();
    std::erase_if(ids, [](std::int32_t id) { return id < statusmap_variable_000 || id > lastCategory; });
    return ids;
}

void WriteMap(CHARTBuiltInLibrary& library)
{
    const CWriteOrder chosenCategories(library.GetDataSet(), ListChosenCategories(library.GetDataSet()));
    library.GetMasks().ClearStatusMasks();
    library.Acknowledge(TextKey{u"fSet_ne107_config_1"});
    library.SendOrAbort(15);
    if (library.GetDeviceValue(write_protect) == 1)
        library.AbortWith(TextKey{u"fSet_ne107_config_2"});
    // The commands always write all categories. So this reads those that the user hasn't chosen, and the device keeps
    // them, whoever has changed them.
    ReadMap(library);
    {
        const CSentChanges sent(library.GetCommandAssembler(), chosenCategories.GetAll());
        library.SendOrAbort(524, 0);
        library.SendOrAbort(524, 1);
    }
    library.PutMessage(TextKey{u"fSet_ne107_config_3"});
    library.DelayTime(1s);
    ReadMap(library);
}

void ShowMap(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fRead_Condensed_Status_Map_1"});
    ReadMap(library);
}

void ResetMap(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fReset_Condensed_Status_Map_1"});
    library.GetMasks().ClearStatusMasks();
    const std::uint8_t responseCode = library.Send(525).responseCode;
    if (responseCode != 0)
        library.DisplayResponseStatus(525, responseCode);
    if (responseCode == ResponseCodes::writeProtected.code)
        library.AbortWith(TextKey{u"fReset_Condensed_Status_Map_2"});
    if (responseCode == 0)
        ReadMap(library);
}

constexpr MethodDefinition rows[] = {
    Method(u"fRead_Condensed_Status_Map", ShowMap),
    Method(u"fReset_Condensed_Status_Map", ResetMap, {.help = u""}),
    Method(u"fSet_ne107_config", WriteMap),
};

} // namespace

constinit const MethodTable statusMapMethods = rows;
