#include "positioner/parameters/ConsecutiveElements.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

constexpr GroupMember deviceVariables[] = {
    {0, 41000, u"*_0_Descr"},
    {1, 41001, u"*_1_Descr"},
    {2, 41002, u"*_2_Descr"},
    {3, 41003, u"*_3_Descr"},
    {4, 41004, u"*_4_Descr"},
    {5, 41005, u"*_5_Descr"},
    {6, 41006, u"*_6_Descr"},
};

constexpr GroupMember configurationChoices[] = {
    {0, 329},
    {1, 330},
    {2, 316},
    {3, 317},
    {4, 318},
    {5, 319},
    {6, 320},
    {7, 321},
    {8, 322},
    {9, 323},
    {10, 324},
    {11, 325},
    {12, 326},
    {13, 327},
    {14, 328},
    {15, 331},
    {16, 332},
    {17, 333},
    {18, 334},
};

constexpr GroupMember loopWarningVariables[] = {
    {0, 1},
    {1, 79},
    {2, 85},
    {3, 695},
    {4, 321},
    {5, 243},
    {6, 244},
    {7, 245},
    {8, 246},
    {9, 247},
    {10, 248},
    {11, 249},
    {12, 250},
    {13, 327},
    {14, 280},
    {15, 281},
    {16, 282},
    {17, 283},
    {18, 284},
    {19, 285},
    {20, 286},
    {21, 287},
    {22, 288},
    {23, 289},
    {24, 290},
    {25, 291},
    {26, 292},
    {27, 293},
    {28, 294},
    {29, 295},
    {30, 296},
    {31, 297},
    {32, 298},
    {33, 299},
    {34, 300},
    {35, 301},
    {36, 302},
    {37, 303},
    {38, 304},
    {39, 305},
};

constexpr GroupMember dynamicVariables[] = {
    {0, 41018, u"pv"},
    {1, 41019, u"sv"},
    {2, 41020, u"tv"},
    {3, 41021, u"qv"},
};

constexpr GroupDefinition rows[] = {
    {46000, u"deviceVariables", deviceVariables},
    {46001, u"avDevDiagParm", Elements<140, 16>},
    {46002, u"avDevDiagLimit", Elements<157, 8>},
    {46003, u"avDevDiagCnt", Elements<166, 8>},
    {46004, u"avTvlHistogramCnt", DescribedElements<175, 10>},
    {46005, u"avTempHistogramCnt", DescribedElements<185, 13>},
    {46006, u"acHistogramData", Elements<41007, 7>},
    {46007, u"avPstConfig", Elements<204, 8>},
    {46008, u"avDevInfoParmSet", Elements<238, 4>},
    {46009, u"avDevCalibParm", Elements<243, 8>},
    {46010, u"avDevCtrlParm", Elements<254, 16>},
    {46011, u"avDevValveParm", Elements<271, 8>},
    {46012, u"avDevValveChar", Elements<280, 26>},
    {46013, u"avDevCfgParm", Elements<307, 8>},
    {46014, u"avDevCfgEnum", configurationChoices},
    {46015, u"avSimulationStatus", Elements<336, 11>},
    {46016, u"avTempHistogramPercent", DescribedElements<347, 13>},
    {46017, u"avTempHistogramTime", DescribedElements<360, 13>},
    {46018, u"avTvlHistogramPercent", DescribedElements<373, 10>},
    {46019, u"ne107mapping", Elements<444, 208>},
    {46020, u"loop_warning_variables", loopWarningVariables},
    {46021, u"dynamic_variables", dynamicVariables},
    {50000, u"aPstLogDataPack"},
    {50001, u"avLogDataPack"},
};

} // namespace

constinit const std::span<const GroupDefinition> arrays = rows;
