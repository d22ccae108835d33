#include "positioner/ParameterIds.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

constexpr ParameterDefinition rows[] = {
    // Limits and their index
    {140, u"vDevDiagParm00", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 200}}},
    {141, u"vDevDiagParm01", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 200}}},
    {142, u"vDevDiagParm02", Int16, ReadWrite, {.unit = u"degC", .range = {-57, 85}}},
    {143, u"vDevDiagParm03", Int16, ReadWrite, {.unit = u"degC", .range = {-57, 85}}},
    {144, u"vDevDiagParm04", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 4800}}},
    {145, u"vDevDiagParm05", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {-400, 2000}}},
    {146, u"vDevDiagParm06", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 400}}},
    {147, u"vDevDiagParm07", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"sec", .scale = 0.01, .range = {0, 30000}}},
    {148, u"vDevDiagParm08", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 2000}}},
    {149, u"vDevDiagParm09", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 2000}}},
    {150, u"vDevDiagParm0A", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {151, u"vDevDiagParm0B", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {152, u"vDevDiagParm0C", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {153, u"vDevDiagParm0D", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {154, u"vDevDiagParm0E", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {155, u"vDevDiagParm0F", Int16, ReadWrite, {.unit = u"*_ConstantUnit"}},
    {156, u"lvDevDiagParmIdx", Index8, ReadWrite, {.arrayId = avDevDiagParm}},

    // Limits of the counters
    {157, u"vDevDiagParm10", UInt32, ReadWrite, {.unit = u"Percent", .scale = 0.025, .range = {0, 4000000000}}},
    {158, u"vDevDiagParm11", UInt32, ReadWrite, {.range = {0, 4000000000}}},
    {159, u"vDevDiagParm12", UInt32, ReadWrite, {.range = {0, 4000000000}}},
    {160, u"vDevDiagParm13", UInt32, ReadWrite, {.range = {0, 4000000000}}},
    {161, u"vDevDiagParm14", UInt32, ReadWrite, {.range = {0, 4000000000}}},
    {162, u"vDevDiagParm15", UInt32},
    {163, u"vDevDiagParm16", UInt32},
    {164, u"vDevDiagParm17", UInt32},
    {165, u"lvDevDiagLimitIdx", Index8, ReadWrite, {.arrayId = avDevDiagLimit}},

    // Counters
    {166, u"vDevDiagParm18", UInt32, Read, {.unit = u"Percent", .scale = 0.025}},
    {167, u"vDevDiagParm19", UInt32, Read},
    {168, u"vDevDiagParm1A", UInt32, Read},
    {169, u"vDevDiagParm1B", UInt32},
    {170, u"vDevDiagParm1C", UInt32},
    {171, u"vDevDiagParm1D", UInt32, ReadWrite, {.unit = u"*_ConstantUnit", .scale = 0.00027777}},
    {172, u"vDevDiagParm1E", UInt32},
    {173, u"vDevDiagParm1F", UInt32},
    {174, u"lvDevDiagCntIdx", Index8, ReadWrite, {.arrayId = avDevDiagCnt}},

    // Time in each band of travel
    {175, u"vDevDiagParm20", UInt32, Read, {.range = {0, 4000000000}}},
    {176, u"vDevDiagParm21", UInt32, Read, {.range = {0, 4000000000}}},
    {177, u"vDevDiagParm22", UInt32, Read, {.range = {0, 4000000000}}},
    {178, u"vDevDiagParm23", UInt32, Read, {.range = {0, 4000000000}}},
    {179, u"vDevDiagParm24", UInt32, Read, {.range = {0, 4000000000}}},
    {180, u"vDevDiagParm25", UInt32, Read, {.range = {0, 4000000000}}},
    {181, u"vDevDiagParm26", UInt32, Read, {.range = {0, 4000000000}}},
    {182, u"vDevDiagParm27", UInt32, Read, {.range = {0, 4000000000}}},
    {183, u"vDevDiagParm28", UInt32, Read, {.range = {0, 4000000000}}},
    {184, u"vDevDiagParm29", UInt32, Read, {.range = {0, 4000000000}}},

    // Time in each band of temperature
    {185, u"vDevDiagParm2A", UInt32, Read},
    {186, u"vDevDiagParm2B", UInt32, Read},
    {187, u"vDevDiagParm2C", UInt32, Read},
    {188, u"vDevDiagParm2D", UInt32, Read},
    {189, u"vDevDiagParm2E", UInt32, Read},
    {190, u"vDevDiagParm2F", UInt32, Read},
    {191, u"vDevDiagParm30", UInt32, Read},
    {192, u"vDevDiagParm31", UInt32, Read},
    {193, u"vDevDiagParm32", UInt32, Read},
    {194, u"vDevDiagParm33", UInt32, Read},
    {195, u"vDevDiagParm34", UInt32, Read},
    {196, u"vDevDiagParm35", UInt32, Read},
    {197, u"vDevDiagParm36", UInt32, Read},
    {198, u"vDevDiagParm37", UInt32, Read},
    {199, u"vDevDiagParm38", UInt32, Read},
    {200, u"vDevDiagParm39", UInt32, Read},
    {201, u"vDevDiagParm3A", UInt32, Read},
    {202, u"vDevDiagParm3B", UInt32, Read},
    {203, u"lvHistogramIdx", Index8, ReadWrite, {.arrayId = acHistogramData}},
};

} // namespace

constinit const ParameterTable diagnostics = rows;
