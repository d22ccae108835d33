/*
 * Describes the working variables of the device's methods: command arguments, settings and data of
 * valve traces and step tests, event log fields, waveform and histogram graphs, and the result of
 * a partial stroke test. The handling in a row tells whether its value is read, written, both or
 * neither. Numbers that a user can choose carry their limits and often a default, so the rules for
 * input sit in the rows. Rows without attributes rely on the defaults of ParameterDefinition.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// The limits of the valve trace do not overlap: the start is at most 40 and the end at least 50,
// so the end is always 10 or more above the start. A defaultValue replaces the rule that the first
// choice is the initial one, so lvTraceScanTime starts at 3 and lvSmallStepStartPoint at 1, not at
// 0. The axis limits -20 to 120 fit an Int8, and their defaults, -10 and 110, leave a margin of 10
// around 0 to 100. Point counts start at 1 and axis lengths at 0.1, which keeps zero out.
constexpr ParameterDefinition rows[] = {
    // Arguments of commands
    {396, u"lvAutoMode", Enum8, ReadWrite, {.values = Choices<0, 1, 2, 3>}},
    {397, u"lvFactoryDefault", UInt16},

    // Valve trace
    {398, u"lvTestModeStartPoint", Float, None, {.format = u"%5.1f", .unit = u"Percent", .range = {0, 40}}},
    {399, u"lvTestModeEndPoint", Float, None,
     {.format = u"%5.1f", .unit = u"Percent", .defaultValue = 100, .range = {50, 100}}},
    {400, u"lvTraceScanTime", Enum8, None, {.unit = u"sec", .defaultValue = 3, .values = Choices<0, 1, 2, 3, 4, 5, 6>}},

    // Reset of an alarm
    {401, u"lvDiagResetAlarmBit", UInt8},

    // Event log
    {402, u"lvCapturedTime", UInt32, Read},
    {403, u"lvLogInfoData", UInt16, Read, {.help = u""}},
    {404, u"lvLogEvtData", UInt16, Read, {.help = u""}},
    {405, u"lvLogDataIdx", Index8, ReadWrite, {.arrayId = avLogDataPack}},
    {406, u"vInfoLogCnt", UInt8, Read, {.help = u""}},
    {407, u"vErrLogCnt", UInt8, Read, {.help = u""}},
    {408, u"vLogMessage", Ascii, Read, {.length = 80}},
    {409, u"vCaptTick", UInt32, Read},

    // Waveforms
    {410, u"vReadDiagGraphInc", Float, None},
    {411, u"vReadWaveformNumOfPoint", UInt32, None, {.range = {1, 1000000}}},
    {412, u"vReadWaveformXAxis", Float, None, {.range = {0.1, 1000000}}},
    {413, u"vReadCompareDiagGraphInc", Float, None},
    {414, u"vReadCompareWaveformNumOfPoint", UInt32, None, {.range = {1, 1000000}}},
    {415, u"vReadCompareWaveformXAxis", Float, None, {.range = {0.1, 1000000}}},

    // Step tests
    {416, u"lvLargeStepStartPoint", Enum8, None, {.values = Choices<0, 1>}},
    {417, u"lvSmallStepStartPoint", Enum8, None, {.defaultValue = 1, .values = Choices<0, 1, 2>}},
    {418, u"vBackUpTestIndex", Enum8, None, {.values = Choices<0, 1, 2, 3, 4>}},
    {419, u"lvTestModeHoldTime", Float, None,
     {.format = u"%5.1f", .unit = u"sec", .defaultValue = 10, .range = {2, 50}}},
    {420, u"lvStepApAxisMinVal", Int8, None, {.defaultValue = -10, .range = {-20, 120}}},
    {421, u"lvStepApAxisMaxVal", Int8, None, {.defaultValue = 110, .range = {-20, 120}}},
    {422, u"lvStepTpAxisMinVal", Int8, None, {.defaultValue = -10, .range = {-20, 120}}},
    {423, u"lvStepTpAxisMaxVal", Int8, None, {.defaultValue = 110, .range = {-20, 120}}},
    {424, u"vStepWaveformInc", Float, None, {.range = {0.1, 100}}},
    {425, u"vStepTestAxisView", Float, None, {.range = {0.1, 1000000}}},
    {426, u"vStepTestNumOfPoint", UInt32, None, {.range = {1, 1000000}}},
    {427, u"vStepProgressTime", Float, Read, {.format = u"%5.1f", .range = {0, 100}}},
    {428, u"vStepDataTp", Float, Read, {.format = u"%5.1f", .range = {-100, 1100}}},
    {429, u"vStepDataAp", Float, Read, {.format = u"%5.1f", .range = {100, 1100}}},

    // Histogram graphs
    {430, u"lvTempXvalue", Float, None},
    {431, u"lvTempData", Float, None},
    {432, u"lvTvlXvalue", Float, None},
    {433, u"lvTvlData", Float, None},

    // Result of a partial stroke test
    {434, u"lvViewPstTicks", UInt32, None, {.unit = u"sec", .isResult = true}},
    {435, u"lvViewPstResponseTime", Float, None, {.format = u"%5.1f", .unit = u"sec", .isResult = true}},
    {436, u"lvViewPstDeadTime", Float, None, {.format = u"%5.1f", .unit = u"sec", .isResult = true}},
    {437, u"lvViewPstResultCode", UInt16, None, {.isResult = true}},
};

} // namespace

// In deviceParameters this table comes after testMode and before statusMap. A new row shifts the
// stored place of the values behind it, even when its number is free.
constinit const ParameterTable methodVariables = rows;
