#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// Finds an alarm in the additional device status. Its number is that of the reset command.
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

/// Resets an alarm and checks the result a second later, as the device sets the alarm again if its cause remains.
template <std::uint8_t number>
void ResetAlarm(CHARTBuiltInLibrary& library)
{
    constexpr int maximumTries = 3;
    library.ValueAssign(lvDiagResetAlarmBit, number);
    library.Acknowledge(TextKey{u"fResetAlarmBit_1"});
    library.GetMasks().ClearStatusMasks(); // The alarm may be the reason for a malfunction.
    library.AbortIfStatusIsSimulated();
    library.ThrowIfCancelled(); // The window may have been closed since the user has agreed.
    for (int i = 0; i < maximumTries; ++i) {
        library.SendOrAbort(190);
        library.DelayTime(1s);
        if (!AlarmBit{number}.IsSet(library.GetAdditionalStatus()))
            return library.Acknowledge(TextKey{u"fResetAlarmBit_2"});
    }
    library.Acknowledge(TextKey{u"fResetAlarmBit_3"});
}

/// The reset must contain the device's number of changes. If that number has changed meanwhile, the first reset is
/// refused. Command 0 then reads the new number.
void ResetConfigurationChanged(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fResetCfgChanged_1"});
    library.AddAbortMethod(returnToNormal);
    library.GetMasks().ClearStatusMasks();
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
