#include "positioner/methods/MethodRows.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

void ReturnToNormal(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"loop_may_be_returned_to_auto"});
}

void WarnBeforeSending(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"remove_from_auto_befor_send"});
}

bool Confirms(CHARTBuiltInLibrary& library, TextKey question)
{
    return library.SelectFromList(question, GetLanguageText(TextKey{u"yes_no"})) == 0;
}

/// Shows the new state after each change, so that the user can change it again.
void LockOrUnlock(CHARTBuiltInLibrary& library)
{
    enum LockCode
    {
        Unlock = 0,
        LockUntilRestart = 1,
        LockPermanently = 2,
    };
    library.GetMasks().ClearStatusMasks();
    library.SendOrAbort(76);
    for (;;) {
        const bool isLocked = (static_cast<int>(library.GetDeviceValue(lock_device_status_code)) & 0x01) != 0;
        if (!Confirms(library, isLocked ? TextKey{u"device_locked"} : TextKey{u"device_unlocked"}))
            return;
        if (isLocked)
            library.ValueAssign(lock_device_code, Unlock);
        else
            library.ValueAssign(lock_device_code,
                                Confirms(library, TextKey{u"make_permanent"}) ? LockPermanently : LockUntilRestart);
        library.SendOrAbort(71);
        library.SendOrAbort(76);
    }
}

constexpr MethodDefinition rows[] = {
    Method(u"return_to_normal", ReturnToNormal,
           {.label = u"aborting_return_to_normal", .help = u"", .showsStartScreen = false}),
    Method(u"warning_message", WarnBeforeSending, {.label = u"set_loop_to_manual", .help = u""}),
    Method(u"lock_unlock_device", LockOrUnlock, {.label = u"*", .help = u"*_help"}),
};

} // namespace

constinit const MethodTable loopMethods = rows;
