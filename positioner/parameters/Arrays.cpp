#include "positioner/ParameterIds.h"
#include "positioner/parameters/ConsecutiveElements.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
constexpr GroupMember deviceVariableMembers[] = {
    {0, CollectionIds::vAP, u"*_0_Descr"},
    {1, CollectionIds::vDeviation, u"*_1_Descr"},
    {2, CollectionIds::vMV, u"*_2_Descr"},
    {3, CollectionIds::vIV, u"*_3_Descr"},
    {4, CollectionIds::vTP, u"*_4_Descr"},
    {5, CollectionIds::vTEMP, u"*_5_Descr"},
    {6, CollectionIds::vSP, u"*_6_Descr"},
};

constexpr GroupMember configurationChoices[] = {
    {0, vDevCfgParm15},
    {1, vDevCfgParm16},
    {2, vDevCfgParm08},
    {3, vDevCfgParm09},
    {4, vDevCfgParm0A},
    {5, vDevCfgParm0B},
    {6, vDevCfgParm0C},
    {7, vDevCfgParm0D},
    {8, vDevCfgParm0E},
    {9, vDevCfgParm0F},
    {10, vDevCfgParm10},
    {11, vDevCfgParm11},
    {12, vDevCfgParm12},
    {13, vDevCfgParm13},
    {14, vDevCfgParm14},
    {15, vDevCfgParm17},
    {16, vDevCfgParm18},
    {17, vDevCfgParm19},
    {18, vDevCfgParm1A},
};

constexpr GroupMember loopWarningVariables[] = {
    {0, polling_address},
    {1, vSp},
    {2, vSpSimulated},
    {3, loop_current_mode},
    {4, vDevCfgParm0D},
    {5, vDevCalibParm00},
    {6, vDevCalibParm01},
    {7, vDevCalibParm02},
    {8, vDevCalibParm03},
    {9, vDevCalibParm04},
    {10, vDevCalibParm05},
    {11, vDevCalibParm06},
    {12, vDevCalibParm07},
    {13, vDevCfgParm13},
    {14, vDevValveParm08},
    {15, vDevValveParm09},
    {16, vDevValveParm0A},
    {17, vDevValveParm0B},
    {18, vDevValveParm0C},
    {19, vDevValveParm0D},
    {20, vDevValveParm0E},
    {21, vDevValveParm0F},
    {22, vDevValveParm10},
    {23, vDevValveParm11},
    {24, vDevValveParm12},
    {25, vDevValveParm13},
    {26, vDevValveParm14},
    {27, vDevValveParm15},
    {28, vDevValveParm16},
    {29, vDevValveParm17},
    {30, vDevValveParm18},
    {31, vDevValveParm19},
    {32, vDevValveParm1A},
    {33, vDevValveParm1B},
    {34, vDevValveParm1C},
    {35, vDevValveParm1D},
    {36, vDevValveParm1E},
    {37, vDevValveParm1F},
    {38, vDevValveParm20},
    {39, vDevValveParm21},
};

constexpr GroupMember dynamicVariables[] = {
    {0, CollectionIds::primary_variable, u"pv"},
    {1, CollectionIds::secondary_variable, u"sv"},
    {2, CollectionIds::tertiary_variable, u"tv"},
    {3, CollectionIds::quaternary_variable, u"qv"},
};

constexpr GroupDefinition rows[] = {
    {46000, u"deviceVariables", deviceVariableMembers},
    {46001, u"avDevDiagParm", Elements<vDevDiagParm00, 16>},
    {46002, u"avDevDiagLimit", Elements<vDevDiagParm10, 8>},
    {46003, u"avDevDiagCnt", Elements<vDevDiagParm18, 8>},
    {46004, u"avTvlHistogramCnt", DescribedElements<vDevDiagParm20, 10>},
    {46005, u"avTempHistogramCnt", DescribedElements<vDevDiagParm2A, 13>},
    {46006, u"acHistogramData", Elements<CollectionIds::cvHistogramDataSet00, 7>},
    {46007, u"avPstConfig", Elements<vDevDiagParm3C, 8>},
    {46008, u"avDevInfoParmSet", Elements<vDevInfoParm00, 4>},
    {46009, u"avDevCalibParm", Elements<vDevCalibParm00, 8>},
    {46010, u"avDevCtrlParm", Elements<vDevCtrlParm00, 16>},
    {46011, u"avDevValveParm", Elements<vDevValveParm00, 8>},
    {46012, u"avDevValveChar", Elements<vDevValveParm08, 26>},
    {46013, u"avDevCfgParm", Elements<vDevCfgParm00, 8>},
    {46014, u"avDevCfgEnum", configurationChoices},
    {46015, u"avSimulationStatus", Elements<lvChkSimDevStatus, 11>},
    {46016, u"avTempHistogramPercent", DescribedElements<lvTempHistogramPercent00, 13>},
    {46017, u"avTempHistogramTime", DescribedElements<lvTempHistogramTime00, 13>},
    {46018, u"avTvlHistogramPercent", DescribedElements<lvTvlHistogramPercent00, 10>},
    {46019, u"ne107mapping", Elements<statusmap_variable_000, 208>},
    {46020, u"loop_warning_variables", loopWarningVariables},
    {46021, u"dynamic_variables", dynamicVariables},
    {50000, u"aPstLogDataPack"},
    {50001, u"avLogDataPack"},
};

} // namespace

constinit const std::span<const GroupDefinition> arrays = rows;
