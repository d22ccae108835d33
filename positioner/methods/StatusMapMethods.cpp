#include "device_model/CommandAssembler.h"
#include "device_model/PrimitiveParameter.h"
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

std::vector<CWriteOrder::Change> ListChosenCategories(const IVirtualMemory& dataSet)
{
    std::vector<CWriteOrder::Change> categories;
    for (const std::int32_t id : dataSet.GetEditedParameterIds()) {
        if (id < statusmap_variable_000 || id > lastCategory)
            continue;
        const CValueWrapper& category = dataSet.GetPrimitiveParameter(id).GetValueWrapper();
        categories.push_back({.parameterId = id, .value = category.GetBytes(ImageView::Working), .unit = {}});
    }
    return categories;
}

void WriteMap(CHARTBuiltInLibrary& library)
{
    library.GetMasks().ClearStatusMasks();
    library.Acknowledge(TextKey{u"fSet_ne107_config_1"});
    library.SendOrAbort(15);
    if (library.GetDeviceValue(write_protect) == 1)
        library.AbortWith(TextKey{u"fSet_ne107_config_2"});
    // The commands always write all categories. So this reads those that the user hasn't chosen, and the device keeps
    // them, whoever has changed them.
    ReadMap(library);
    library.ThrowIfCancelled(); // The window may have been closed since the user has agreed.
    {
        // The choices stay in their fields until the device answers with them. So the user can try again.
        const std::vector<CWriteOrder::Change> chosenCategories = ListChosenCategories(library.GetDataSet());
        const CSentChanges sent(library.GetCommandAssembler(), chosenCategories);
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
