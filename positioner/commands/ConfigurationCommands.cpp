#include "positioner/commands/CommandRows.h"

namespace {

using namespace ParameterIds;
using namespace ResponseCodes;

constexpr CommandDefinition rows[] = {
    ReadSelected(128, IndexAndElement<lvDevInfoParmIdx, avDevInfoParmSet>),
    ReadSelected(129, IndexAndElement<lvDevCalibParmIdx, avDevCalibParm>),
    Write(130, IndexAndElement<lvDevCalibParmIdx, avDevCalibParm>),
    ReadSelected(131, IndexAndElement<lvDevCtrlParmIdx, avDevCtrlParm>),
    Write(132, IndexAndElement<lvDevCtrlParmIdx, avDevCtrlParm>),
    ReadSelected(133, IndexAndElement<lvDevValveParmIdx, avDevValveParm>),
    Write(134, IndexAndElement<lvDevValveParmIdx, avDevValveParm>),
    Read(135, Items<vDevCfgParm19, vDevCfgParm1A>, readSelectedCodes),
    Write(136, Items<vDevCfgParm19, vDevCfgParm1A>),
    Read(151, Items<vDevCfgParm13>),
    Write(152, Items<vDevCfgParm13>),
    Read(153, ItemRange<vDevValveParm08, vDevValveParm0C>),
    Write(154, ItemRange<vDevValveParm08, vDevValveParm0C>),
    Read(155, ItemRange<vDevValveParm0D, vDevValveParm21>),
    Write(156, ItemRange<vDevValveParm0D, vDevValveParm21>),
    Read(157, Items<vDevCfgParm08>),
    Write(158, Items<vDevCfgParm08>),
    Read(161, Items<vDevCfgParm09, vDevCfgParm0A>),
    Write(162, Items<vDevCfgParm09, vDevCfgParm0A>),
    Read(163, Items<vDevCfgParm0D>),
    Write(164, Items<vDevCfgParm0D>),
    Read(165, Items<vDevCfgParm0C>),
    Write(166, Items<vDevCfgParm0C>),
    Read(172, Items<vDevCfgParm0E>),
    Write(173, Items<vDevCfgParm0E>),
    Read(174, Items<vDevCfgParm17>),
    Write(175, Items<vDevCfgParm17>),
    Execute(176, Items<lvFactoryDefault>,
            Codes<success, invalidSelection, valueTooLarge, valueTooSmall, tooFewBytes, writeProtected, invalidMode,
                  accessRestricted, busy>),
    Write(177, Items<write_protect>),
    Read(178, Items<vDevCfgParm15, vDevCfgParm16>),
    Write(179, Items<vDevCfgParm15, vDevCfgParm16>),
    Read(181, Items<vDevCfgParm0F, vDevCfgParm10>),
    Write(182, Items<vDevCfgParm0F, vDevCfgParm10>),
    Read(183, Items<vDevCfgParm11, vDevCfgParm12>),
    Write(184, Items<vDevCfgParm11, vDevCfgParm12>),
    Read(185, Items<vDevCfgParm0B>),
    Write(186, Items<vDevCfgParm0B>),
    Read(188, Items<vDevCfgParm18>),
    Write(189, Items<vDevCfgParm18>),
};

} // namespace

constinit const CommandTable configurationCommands = rows;
