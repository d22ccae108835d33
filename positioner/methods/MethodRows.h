#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/ResponseCodes.h"
#include "positioner/methods/MethodNames.h"
#include "positioner/methods/MethodTables.h"

// Include this in files with device methods. Each file holds related methods: first their functions, and then a
// table with a row for each.
//
//     void ResetWarning(CHARTBuiltInLibrary& library)
//     {
//         library.Acknowledge(TextKey{u"fResetWarning_1"});
//     }
//
//     constexpr MethodDefinition rows[] = {
//         Method(u"fResetWarning", ResetWarning, {.help = u""}),
//     };

/// This method tells the user whether the loop may go back to automatic. Methods that move the valve run it at their
/// end.
inline constexpr std::int32_t returnToNormal = FindMethodName(u"return_to_normal").id;

using MethodBody = decltype(MethodDefinition::body);

consteval MethodDefinition Method(std::u16string_view name, MethodBody body, MethodAttributes attributes = {})
{
    return {FindMethodName(name).id, FindMethodName(name).name, body, attributes};
}
