#include "positioner/ParameterIds.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

constexpr ParameterAttributes percentOfTravel{
    .format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 4000}};

constexpr ParameterDefinition rows[] = {
    // Position control
    {254, u"vDevCtrlParm00", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 400}}},
    {255, u"vDevCtrlParm01", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {256, u"vDevCtrlParm02", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {257, u"vDevCtrlParm03", Int16, ReadWrite, {.format = u"%5.1f", .unit = u"sec", .scale = 0.1, .range = {1, 500}}},
    {258, u"vDevCtrlParm04", Int16, ReadWrite, {.format = u"%5.1f", .unit = u"sec", .scale = 0.1, .range = {1, 500}}},
    {259, u"vDevCtrlParm05", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {260, u"vDevCtrlParm06", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {261, u"vDevCtrlParm07", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {262, u"vDevCtrlParm08", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {263, u"vDevCtrlParm09", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {264, u"vDevCtrlParm0A", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}}},
    {265, u"vDevCtrlParm0B", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}, .label = u""}},
    {266, u"vDevCtrlParm0C", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {1, 500}, .label = u""}},
    {267, u"vDevCtrlParm0D", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {0, 100}, .label = u""}},
    {268, u"vDevCtrlParm0E", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {0, 100}, .label = u""}},
    {269, u"vDevCtrlParm0F", Int16, ReadWrite, {.format = u"%5.1f", .scale = 0.1, .range = {0, 100}, .label = u""}},
    {270, u"lvDevCtrlParmIdx", Index8, ReadWrite, {.arrayId = avDevCtrlParm}},

    // Valve
    {271, u"vDevValveParm00", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.025, .range = {0, 4000}}},
    {272, u"vDevValveParm01", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.025, .range = {0, 4000}}},
    {273, u"vDevValveParm02", Int16, ReadWrite, percentOfTravel},
    {274, u"vDevValveParm03", Int16, ReadWrite, percentOfTravel},
    {275, u"vDevValveParm04", Int16},
    {276, u"vDevValveParm05", Int16},
    {277, u"vDevValveParm06", Int16},
    {278, u"vDevValveParm07", Int16},
    {279, u"lvDevValveParmIdx", Index8, ReadWrite, {.arrayId = avDevValveParm}},

    // User-defined characteristic with 5 points
    {280, u"vDevValveParm08", Int16, ReadWrite, percentOfTravel},
    {281, u"vDevValveParm09", Int16, ReadWrite, percentOfTravel},
    {282, u"vDevValveParm0A", Int16, ReadWrite, percentOfTravel},
    {283, u"vDevValveParm0B", Int16, ReadWrite, percentOfTravel},
    {284, u"vDevValveParm0C", Int16, ReadWrite, percentOfTravel},

    // User-defined characteristic with 21 points
    {285, u"vDevValveParm0D", Int16, ReadWrite, percentOfTravel},
    {286, u"vDevValveParm0E", Int16, ReadWrite, percentOfTravel},
    {287, u"vDevValveParm0F", Int16, ReadWrite, percentOfTravel},
    {288, u"vDevValveParm10", Int16, ReadWrite, percentOfTravel},
    {289, u"vDevValveParm11", Int16, ReadWrite, percentOfTravel},
    {290, u"vDevValveParm12", Int16, ReadWrite, percentOfTravel},
    {291, u"vDevValveParm13", Int16, ReadWrite, percentOfTravel},
    {292, u"vDevValveParm14", Int16, ReadWrite, percentOfTravel},
    {293, u"vDevValveParm15", Int16, ReadWrite, percentOfTravel},
    {294, u"vDevValveParm16", Int16, ReadWrite, percentOfTravel},
    {295, u"vDevValveParm17", Int16, ReadWrite, percentOfTravel},
    {296, u"vDevValveParm18", Int16, ReadWrite, percentOfTravel},
    {297, u"vDevValveParm19", Int16, ReadWrite, percentOfTravel},
    {298, u"vDevValveParm1A", Int16, ReadWrite, percentOfTravel},
    {299, u"vDevValveParm1B", Int16, ReadWrite, percentOfTravel},
    {300, u"vDevValveParm1C", Int16, ReadWrite, percentOfTravel},
    {301, u"vDevValveParm1D", Int16, ReadWrite, percentOfTravel},
    {302, u"vDevValveParm1E", Int16, ReadWrite, percentOfTravel},
    {303, u"vDevValveParm1F", Int16, ReadWrite, percentOfTravel},
    {304, u"vDevValveParm20", Int16, ReadWrite, percentOfTravel},
    {305, u"vDevValveParm21", Int16, ReadWrite, percentOfTravel},
    {306, u"lvDevValveCharIdx", Index8, ReadWrite, {.arrayId = avDevValveChar}},
};

} // namespace

constinit const ParameterTable controlAndValve = rows;
