#include "device_model/PrimitiveParameter.h"
#include "device_model/services/ChangedValues.h"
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

/// Holds the categories that the user has chosen, ready to be sent. At the end of the scope, it takes back those that
/// the device hasn't accepted. Otherwise, the next write would send them, maybe to another valve.
class CChosenCategories
{
public:
    explicit CChosenCategories(IVirtualMemory& dataSet) : m_dataSet(dataSet)
    {
        ForEach([](CPrimitiveParameter& category) { category.GetValueWrapper().CommitEdit(); });
    }
    ~CChosenCategories()
    {
        ForEach([this](CPrimitiveParameter& category) {
            if (category.GetValueWrapper().GetOrigin() != ValueOrigin::Changed)
                return;
            category.GetValueWrapper().TakeBackChange();
            category.InvalidateValue();
            m_dataSet.Notify(UpdateCode::ValueRefreshed, category.GetId());
        });
    }
    CChosenCategories(const CChosenCategories&) = delete;
    CChosenCategories& operator=(const CChosenCategories&) = delete;

private:
    template <typename Action>
    void ForEach(Action action) const
    {
        for (std::int32_t id = statusmap_variable_000; id <= lastCategory; ++id)
            action(m_dataSet.GetPrimitiveParameter(id));
    }

    IVirtualMemory& m_dataSet;
};

/// The commands always write all categories. So this reads those that the user hasn't chosen, and the device keeps
/// them, whoever has changed them.
void ReadOtherCategories(CHARTBuiltInLibrary& library)
{
    const CChangedValues chosenCategories(library.GetDataSet());
    ReadMap(library);
}

void WriteMap(CHARTBuiltInLibrary& library)
{
    library.GetMasks().ClearStatusMasks();
    library.Acknowledge(TextKey{u"fSet_ne107_config_1"});
    library.SendOrAbort(15);
    if (library.GetDeviceValue(write_protect) == 1)
        library.AbortWith(TextKey{u"fSet_ne107_config_2"});
    const CChosenCategories chosenCategories(library.GetDataSet());
    ReadOtherCategories(library);
    library.SendOrAbort(524, 0);
    library.SendOrAbort(524, 1);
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
