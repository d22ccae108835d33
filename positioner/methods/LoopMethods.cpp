#include "positioner/methods/MethodRows.h"

namespace {

void ReturnToNormal(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"loop_may_be_returned_to_auto"});
}

void WarnBeforeSending(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"remove_from_auto_befor_send"});
}

void ResetWarning(CHARTBuiltInLibrary& library)
{
    library.Acknowledge(TextKey{u"fResetWarning_1"});
}

constexpr MethodDefinition rows[] = {
    Method(u"return_to_normal", ReturnToNormal,
           {.label = u"aborting_return_to_normal", .help = u"", .showsStartScreen = false}),
    Method(u"warning_message", WarnBeforeSending, {.label = u"set_loop_to_manual", .help = u""}),
    Method(u"fResetWarning", ResetWarning, {.help = u""}),
};

} // namespace

constinit const MethodTable loopMethods = rows;
