/*
 * Describes the test mode: which variables to record, the ramp and sampling settings, the state of
 * the run and the samples that come back. The four step variables and the two series of samples
 * are rows of their own, and each group shares one set of attributes. That keeps the label, help
 * and limits equal within a group, whichever row is shown. Code that needs a whole series has to
 * gather its ten rows.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// The keys spell out lvStepVariableCode instead of using the star, so that the four rows lead to
// the same texts. The number in a key is the code and not the suffix of a row: the row
// lvStepVariableCode_3 uses lvStepVariableCode_250_EnumDescr for code 250 too.
constexpr CPossibleEnumValue stepVariables[] = {
    {0, u"lvStepVariableCode_0_EnumDescr", u"lvStepVariableCode_0_EnumHelp"},
    {2, u"lvStepVariableCode_2_EnumDescr", u"lvStepVariableCode_2_EnumHelp"},
    {4, u"lvStepVariableCode_4_EnumDescr", u"lvStepVariableCode_4_EnumHelp"},
    {250, u"lvStepVariableCode_250_EnumDescr", u"lvStepVariableCode_250_EnumHelp"},
};

constexpr ParameterAttributes stepVariable{
    .values = stepVariables, .label = u"lvStepVariableCode_Label", .help = u"lvStepVariableCode_Help"};
// No scale is given, so -100 and 1000 are limits on the raw Int16. The set for the second variable
// has the same limits and differs in its texts.
constexpr ParameterAttributes firstVariableSample{
    .range = {-100, 1000}, .label = u"lvReadTrendData0_Label", .help = u"lvReadTrendData0_Help"};
constexpr ParameterAttributes secondVariableSample{
    .range = {-100, 1000}, .label = u"lvReadTrendData1_Label", .help = u"lvReadTrendData1_Help"};

// The rows are not sorted by number: 800 to 803 stand between 384 and 386, and 810 to 829 between
// 392 and 395. Their place decides where a stored instance keeps the values, so do not sort them.
// Sample n is at 810 + n for the first variable and at 820 + n for the second, with n from 0 to 9.
// The ramps count tenths of a percent, so their upper limit of 1000 means 100 percent. The limit
// of 60000 samples fits a UInt16 but would overflow an Int16.
constexpr ParameterDefinition rows[] = {
    {383, u"lvTestModeFuncId", UInt8},
    {384, u"lvTestModeCtrlVarCode", Index8, ReadWrite, {.arrayId = deviceVariables}},
    {800, u"lvStepVariableCode_0", Enum8, ReadWrite, stepVariable},
    {801, u"lvStepVariableCode_1", Enum8, ReadWrite, stepVariable},
    {802, u"lvStepVariableCode_2", Enum8, ReadWrite, stepVariable},
    {803, u"lvStepVariableCode_3", Enum8, ReadWrite, stepVariable},
    {386, u"lvTestModeRampUp", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.1, .range = {0, 1000}}},
    {387, u"lvTestModeRampDn", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.1, .range = {0, 1000}}},
    {388, u"lvTestModeSamplePeriod", UInt16, ReadWrite, {.unit = u"*_ConstantUnit", .range = {100, 10000}}},
    {389, u"lvTestModeMaxSamples", UInt16, ReadWrite, {.range = {1, 60000}}},
    {390, u"lvTestModeStatus", Enum8, Read, {.values = Choices<0, 1, 2, 3>}},
    {391, u"lvCtrlValue", Int16},
    {392, u"lvTestSyncTicks", UInt16},

    // Samples of both recorded variables
    {810, u"lvReadTrendData0_0", Int16, Read, firstVariableSample},
    {811, u"lvReadTrendData0_1", Int16, Read, firstVariableSample},
    {812, u"lvReadTrendData0_2", Int16, Read, firstVariableSample},
    {813, u"lvReadTrendData0_3", Int16, Read, firstVariableSample},
    {814, u"lvReadTrendData0_4", Int16, Read, firstVariableSample},
    {815, u"lvReadTrendData0_5", Int16, Read, firstVariableSample},
    {816, u"lvReadTrendData0_6", Int16, Read, firstVariableSample},
    {817, u"lvReadTrendData0_7", Int16, Read, firstVariableSample},
    {818, u"lvReadTrendData0_8", Int16, Read, firstVariableSample},
    {819, u"lvReadTrendData0_9", Int16, Read, firstVariableSample},
    {820, u"lvReadTrendData1_0", Int16, Read, secondVariableSample},
    {821, u"lvReadTrendData1_1", Int16, Read, secondVariableSample},
    {822, u"lvReadTrendData1_2", Int16, Read, secondVariableSample},
    {823, u"lvReadTrendData1_3", Int16, Read, secondVariableSample},
    {824, u"lvReadTrendData1_4", Int16, Read, secondVariableSample},
    {825, u"lvReadTrendData1_5", Int16, Read, secondVariableSample},
    {826, u"lvReadTrendData1_6", Int16, Read, secondVariableSample},
    {827, u"lvReadTrendData1_7", Int16, Read, secondVariableSample},
    {828, u"lvReadTrendData1_8", Int16, Read, secondVariableSample},
    {829, u"lvReadTrendData1_9", Int16, Read, secondVariableSample},
    {395, u"lvCollectionCnt", Int8, Read},
};

} // namespace

// deviceParameters points to this object and not to the rows, so rows can be added without a
// change there.
constinit const ParameterTable testMode = rows;
