#include "positioner/methods/DeviceReads.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/PstResults.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

void ReadInformation(CHARTBuiltInLibrary& library)
{
    constexpr std::int32_t page = 2000001;
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadPstInfo_1"});
    Read(library, 144);
    library.StoreResult(PARAMETER_vDevDiagParm45_DayHourFormat,
                        FormatSeconds(static_cast<std::uint32_t>(library.GetDeviceValue(vDevDiagParm45))));
    library.MenuDisplay(page, GetLanguageText(TextKey{u"fReadPstInfo_2"}), MenuRefresh::On);
    library.DelayTime(1s);
}

void ReadSettings(CHARTBuiltInLibrary& library)
{
    constexpr int settingCount = 8;
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadPstParm_1"});
    for (int setting = 0; setting < settingCount; ++setting)
        ReadSelected(library, 142, lvPstConfigIdx, setting);
    library.DelayTime(1s);
}

void ReadLastResult(CHARTBuiltInLibrary& library)
{
    constexpr std::int32_t page = 2000002;
    constexpr int lastTest = 1;
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadPstResult_1"});
    ReadSelected(library, 145, lvPstLogDataIdx, lastTest);

    const auto code = static_cast<std::uint16_t>(library.GetDeviceValue(lvcPstResultCode));
    library.StoreResult(lvLastPstTimeTicks, library.GetDeviceValue(lvcPstTimeTicks));
    library.StoreResult(lvLastPstResponseTime, library.GetDeviceValue(lvcPstResponseTime) * 0.1);
    library.StoreResult(lvLastPstDeadTime, library.GetDeviceValue(lvcPstDeadTime) * 0.1);
    library.StoreResult(lvLastPstResultCode, code);
    library.StoreResult(vPstResultCodeMsg, GetPstResultText(code));
    library.MenuDisplay(page, GetLanguageText(TextKey{u"fReadPstResult_2"}), MenuRefresh::Off);
    library.DelayTime(1s);
}

constexpr MethodDefinition rows[] = {
    Method(u"fReadPstInfo", ReadInformation, {.help = u""}),
    Method(u"fReadPstParm", ReadSettings),
    Method(u"fReadPstResult", ReadLastResult),
};

} // namespace

constinit const MethodTable pstReaderMethods = rows;
