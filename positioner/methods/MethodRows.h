#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/ResponseCodes.h"
#include "positioner/methods/MethodNames.h"
#include "positioner/methods/MethodTables.h"

// What the rows of the method tables are made of. A file holds a family: its bodies, and at its end their rows.
//
//     void ResetWarning(CHARTBuiltInLibrary& library)
//     {
//         library.Acknowledge(TextKey{u"fResetWarning_1"});
//     }
//
//     constexpr MethodDefinition rows[] = {
//         Method(u"fResetWarning", ResetWarning, {.help = u""}),
//     };

using MethodBody = decltype(MethodDefinition::body);

consteval MethodDefinition Method(std::u16string_view name, MethodBody body, MethodAttributes attributes = {})
{
    return {FindMethodName(name).id, FindMethodName(name).name, body, attributes};
}
