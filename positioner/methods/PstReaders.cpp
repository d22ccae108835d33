#include "device_model/PrimitiveParameter.h"
#include "positioner/methods/DeviceReads.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/PstResults.h"

#include <initializer_list>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// Gives the values a new time stamp, as if the device had just sent them. Otherwise pages show them as outdated.
void MarkAsCurrent(const CHARTBuiltInLibrary& library, std::initializer_list<std::int32_t> ids)
{
    const auto now = std::chrono::floor<std::chrono::seconds>(GetClock().CurrentTime());
    for (const std::int32_t id : ids)
        library.GetDataSet().GetPrimitiveParameter(id).SetTimeStamp(now);
}

void ReadInformation(CHARTBuiltInLibrary& library)
{
    constexpr std::int32_t page = 2000001;
    library.GetMasks().ClearStatusMasks();
    library.PutMessage(TextKey{u"fReadPstInfo_1"});
    Read(library, 144);
    library.ValueAssign(PARAMETER_vDevDiagParm45_DayHourFormat,
                        FormatSeconds(static_cast<std::uint32_t>(library.GetDeviceValue(vDevDiagParm45))));
    MarkAsCurrent(library, {PARAMETER_vDevDiagParm45_DayHourFormat});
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
    library.ValueAssign(lvLastPstTimeTicks, library.GetDeviceValue(lvcPstTimeTicks));
    library.ValueAssign(lvLastPstResponseTime, library.GetDeviceValue(lvcPstResponseTime) * 0.1);
    library.ValueAssign(lvLastPstDeadTime, library.GetDeviceValue(lvcPstDeadTime) * 0.1);
    library.ValueAssign(lvLastPstResultCode, code);
    library.ValueAssign(vPstResultCodeMsg, GetPstResultText(code));
    MarkAsCurrent(library, {lvLastPstTimeTicks, lvLastPstResponseTime, lvLastPstDeadTime, lvLastPstResultCode,
                            vPstResultCodeMsg});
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
