#include "positioner/commands/CommandRows.h"

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;

constexpr CTransactionItem leaveTestMode[] = {Constant(0), {lvTestModeFuncId}, {lvTestModeCtrlVarCode}};
constexpr CTransactionItem enterTestMode[] = {Constant(1), {lvTestModeFuncId}, {lvTestModeCtrlVarCode}};
constexpr auto testAnswer = Items<DummyByte, lvTestModeFuncId, lvTestModeCtrlVarCode>;

constexpr auto settings =
    Items<lvTestModeCtrlVarCode, lvStepVariableCode_0, lvStepVariableCode_1, lvStepVariableCode_2, lvStepVariableCode_3,
          lvTestModeRampUp, lvTestModeRampDn, lvTestModeSamplePeriod, lvTestModeMaxSamples>;

/// The samples of the two recorded variables alternate.
constexpr auto samples = [] {
    ItemArray<20> items;
    for (std::int32_t i = 0; i < 10; ++i) {
        items[2 * i] = {lvReadTrendData0_0 + i};
        items[2 * i + 1] = {lvReadTrendData1_0 + i};
    }
    return items;
}();

constexpr auto trend = Join(Items<lvTestSyncTicks, lvCollectionCnt>, samples);
constexpr auto settingsAndStatus = Join(Items<lvTestModeFuncId>, settings, Items<lvTestModeStatus>);

constexpr CommandDefinition rows[] = {
    {{137, {{{leaveTestMode, testAnswer}, {enterTestMode, testAnswer}}}, writeCodes}},
    Read(138, settingsAndStatus),
    Write(139, settings),
    Write(140, Items<lvCtrlValue, lvTestSyncTicks>),
    Read(141, trend),
    Execute(160, Items<lvAutoMode>),
};

} // namespace

constinit const CommandTable testModeCommands = rows;
