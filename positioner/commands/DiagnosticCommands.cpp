#include "positioner/commands/CommandRows.h"

namespace {

using namespace ParameterIds;

/// Lists eight bits that share a byte. The id is that of the last one, which has the highest bit.
template <std::int32_t Last>
constexpr auto enables = [] {
    ItemArray<8> items;
    for (std::int32_t i = 0; i < 8; ++i)
        items[i] = {Last - i, 0x80U >> i};
    return items;
}();

constexpr auto alarmEnables = Join(enables<vDevAlarmEnab0F>, enables<vDevAlarmEnab07>, //
                                   enables<vDevAlarmEnab1F>, enables<vDevAlarmEnab17>, //
                                   enables<vDevAlarmEnab2F>, enables<vDevAlarmEnab27>);

constexpr CTransactionItem histogram[] = {
    {lvHistogramIdx},
    {acHistogramData, 0, {ValueOf(lvHistogramIdx), 15}},
    {acHistogramData, 0, {ValueOf(lvHistogramIdx), 16}},
    {acHistogramData, 0, {ValueOf(lvHistogramIdx), 17}},
    {acHistogramData, 0, {ValueOf(lvHistogramIdx), 18}},
};

constexpr CommandDefinition rows[] = {
    ReadSelected(142, IndexAndElement<lvPstConfigIdx, avPstConfig>),
    Write(143, IndexAndElement<lvPstConfigIdx, avPstConfig>),
    Read(144, Items<vDevDiagParm44, vDevDiagParm45>),
    ReadSelected(145, Items<lvPstLogDataIdx, lvcPstTimeTicks, lvcPstResponseTime, lvcPstDeadTime, lvcPstResultCode>),
    Read(146, alarmEnables),
    Write(147, alarmEnables),
    ReadSelected(148, IndexAndElement<lvDevDiagParmIdx, avDevDiagParm>),
    Write(149, IndexAndElement<lvDevDiagParmIdx, avDevDiagParm>),
    ReadSelected(150, histogram),
    ReadSelected(159, IndexAndElement<lvDevDiagCntIdx, avDevDiagCnt>),
    Read(167, Items<vErrLogCnt, vInfoLogCnt>),
    ReadSelected(168, Items<lvLogDataIdx, lvCapturedTime, lvLogInfoData, lvLogEvtData>),
    ReadSelected(169, Items<lvLogDataIdx>),
    ReadSelected(170, IndexAndElement<lvDevDiagLimitIdx, avDevDiagLimit>),
    Write(171, IndexAndElement<lvDevDiagLimitIdx, avDevDiagLimit>),
    Execute(180, Items<vDevDiagParm51>),
    Read(187, ItemRange<vDevDiagParm4B, vDevDiagParm50>),
    Execute(190, Items<lvDiagResetAlarmBit>),
};

} // namespace

constinit const CommandTable diagnosticCommands = rows;
