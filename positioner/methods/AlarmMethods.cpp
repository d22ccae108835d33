#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// A bit of the additional device status, as the reset command counts them.
struct AlarmBit
{
    static constexpr std::uint8_t first = 8;

    std::uint8_t number;

    bool IsSet(const AdditionalStatus& status) const
    {
        const int position = number - first;
        return (status[position / 8] >> position % 8 & 1) != 0;
    }
};

/// The device sets the alarm again when its cause lasts, which takes it a moment.
template <std::uint8_t number>
void ResetAlarm(CHARTBuiltInLibrary& library)
{
    constexpr int maximumTries = 3;
    library.ValueAssign(lvDiagResetAlarmBit, number);
    library.Acknowledge(TextKey{u"fResetAlarmBit_1"});
    for (int i = 0; i < maximumTries; ++i) {
        library.Send(190);
        library.DelayTime(1s);
        if (!AlarmBit{number}.IsSet(library.GetAdditionalStatus()))
            return library.Acknowledge(TextKey{u"fResetAlarmBit_2"});
    }
    library.Acknowledge(TextKey{u"fResetAlarmBit_3"});
}

/// The device wants to be told how many changes it has counted. When somebody has changed it meanwhile, the first reset
/// is refused, and the answer to command 0 brings the new number.
void ResetConfigurationChanged(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fResetCfgChanged_1"});
    library.AddAbortMethod(returnToNormal);
    library.Send(38, 1);
    library.Send(0);
    const CommandStatus status = library.Send(38, 1);
    library.Send(0);
    library.AbortIfRefused(38, status);
    library.method_abort();
}

void ConfirmWarning(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fResetWarning_1"});
}

constexpr MethodDefinition rows[] = {
    Method(u"fResetCfgChanged", ResetConfigurationChanged), Method(u"fResetWarning", ConfirmWarning, {.help = u""}),
    Method(u"fResetAutoCalibRunning", ResetAlarm<9>),       Method(u"fResetDiagnosisRunning", ResetAlarm<11>),
    Method(u"fResetCriticalNvmFail", ResetAlarm<14>),       Method(u"fResetNonCriticalNvmFail", ResetAlarm<15>),
    Method(u"fResetPstFailAlarm", ResetAlarm<24>),          Method(u"fResetAutoFail", ResetAlarm<37>),
    Method(u"fResetDiagnosisFail", ResetAlarm<48>),
};

} // namespace

constinit const MethodTable alarmMethods = rows;
