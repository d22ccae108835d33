/*
 * Describes the loop current, the range it maps to, the communication counters and the assignment
 * of the dynamic variables, along with two texts for the partial stroke test. Coded rows take
 * their texts from the two lists here or from Bits, and index rows point to the deviceVariables
 * array instead of listing values. The rows are then published as one table.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// The codes have gaps, so look an entry up by its value and not by its position: 239 is the third
// entry. Codes must stay below 256, as loop_alarm_code is an Enum8.
constexpr CPossibleEnumValue loopAlarms[] = {
    {0, u"high"},
    {1, u"low"},
    {239, u"hold_last_output_value"},
    {251, u"none"},
};

// Codes 240 and 241 use keys made from their number and also have a help text, which the first
// three entries lack.
constexpr CPossibleEnumValue transferFunctions[] = {
    {0, u"linear"},
    {1, u"square_root"},
    {5, u"square"},
    {240, u"*_240_EnumDescr", u"*_240_EnumHelp"},
    {241, u"*_241_EnumDescr", u"*_241_EnumHelp"},
};

// The assignment rows 762 to 765 share one array and one help key, and differ in label. They hold
// an index into deviceVariables, so a change to that array changes what a stored index means. The
// three counters are UInt16 and can show at most 65535. Ascii rows need a length, here 30 and 16.
// The range of loopCurrent, 0 to 24 mA, is wider than the usual 4 to 20 mA signal, so values
// outside the signal still fit.
constexpr ParameterDefinition rows[] = {
    // Loop current
    {751, u"loopCurrent", Float, ReadWrite,
     {.format = u"%.1f", .unit = u"mA", .isDynamic = true, .range = {0, 24}, .label = u"loop_current",
      .help = u"loop_current_help"}},
    {752, u"loop_alarm_code", Enum8, Read,
     {.values = loopAlarms, .label = u"alarm_select", .help = u"alarm_code_help"}},
    {753, u"loop_flags", BitEnum8, Read,
     {.values = Bits<0x01>, .label = u"analog_channel_flags", .help = u"analog_channel_flags_help"}},

    // Range
    {754, u"percentRange", Float, Read,
     {.format = u"%.3f", .unit = u"Percent", .isDynamic = true, .label = u"pv_percent_range",
      .help = u"percent_of_range_help"}},
    {755, u"transfer_function", Enum8, ReadWrite, {.values = transferFunctions, .label = u"*", .help = u"*_help"}},
    {756, u"upperRange_value", Float, ReadWrite,
     {.format = u"%.3f", .label = u"pv_urv", .help = u"upper_range_value_help"}},
    {757, u"lowerRange_value", Float, ReadWrite,
     {.format = u"%.3f", .label = u"pv_lrv", .help = u"lower_range_value_help"}},

    // Communication
    {758, u"device_variable_code", Index8, None,
     {.arrayId = deviceVariables, .help = u"index_into_dynamic_variables_array_help"}},
    {759, u"STX_count", UInt16, Read, {.isDynamic = true}},
    {760, u"ACK_count", UInt16, Read, {.isDynamic = true}},
    {761, u"BACK_count", UInt16, Read, {.isDynamic = true}},

    // Assignment of the dynamic variables
    {762, u"primary_variable_code", Index8, ReadWrite,
     {.arrayId = deviceVariables, .label = u"primary_variable_is", .help = u"*_is_help"}},
    {763, u"secondary_variable_code", Index8, ReadWrite,
     {.arrayId = deviceVariables, .label = u"secondary_variable_is", .help = u"*_is_help"}},
    {764, u"tertiary_variable_code", Index8, ReadWrite,
     {.arrayId = deviceVariables, .label = u"tertiary_variable_is", .help = u"*_is_help"}},
    {765, u"quaternary_variable_code", Index8, ReadWrite,
     {.arrayId = deviceVariables, .label = u"quaternary_variable_is", .help = u"*_is_help"}},

    // Texts of the partial stroke test
    {766, u"vPstResultCodeMsg", Ascii, None, {.isResult = true, .length = 30, .help = u""}},
    {767, u"PARAMETER_vDevDiagParm45_DayHourFormat", Ascii, None,
     {.isResult = true, .length = 16, .label = u"vDevDiagParm45_Label", .help = u""}},
};

} // namespace

// deviceParameters takes this table last, so the values of these rows end a stored instance.
constinit const ParameterTable loopAndRange = rows;
