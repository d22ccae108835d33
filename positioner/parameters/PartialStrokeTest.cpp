/*
 * Describes the partial stroke test: its configuration, the stored records, the last result and
 * the result record shown to the user. The same kinds of quantity occur in several forms, as
 * scaled integers in the configuration and as plain floats in the settings for a test run. Two
 * index rows select an entry of the avPstConfig and aPstLogDataPack arrays. Check a row's type and
 * scale before moving a value from one group to another.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// Where a row has a scale, its range and default count raw steps. With 0.025, the limits 4 and 400
// mean 0.1 and 10 percent, and the default 4000 means 100. With 0.1, the limits 10 and 3000 mean 1
// and 300 seconds. Rows 225 to 230 are floats without a scale, so their limits are already in
// percent or seconds: 50 percent is 50 there, but 2000 in a row scaled by 0.025. The response and
// dead times are Int16 in 216 and 217, but Float in the last result and the result record.
constexpr ParameterDefinition rows[] = {
    // Configuration
    {204, u"vDevDiagParm3C", UInt16, ReadWrite, {.unit = u"*_ConstantUnit", .range = {1, 365}}},
    {205, u"vDevDiagParm3D", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {4, 400}}},
    {206, u"vDevDiagParm3E", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 4000}}},
    {207, u"vDevDiagParm3F", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"Percent", .scale = 0.025, .range = {0, 4000}}},
    {208, u"vDevDiagParm40", Int16, ReadWrite, {.format = u"%5.1f", .unit = u"sec", .scale = 0.1, .range = {10, 3000}}},
    {209, u"vDevDiagParm41", Int16, ReadWrite, {.format = u"%5.1f", .unit = u"sec", .scale = 0.1, .range = {10, 3000}}},
    {210, u"vDevDiagParm42", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.025, .defaultValue = 4000, .range = {0, 4000}}},
    {211, u"vDevDiagParm43", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.025, .defaultValue = 4000, .range = {0, 4000}}},
    {212, u"lvPstConfigIdx", Index8, ReadWrite, {.arrayId = avPstConfig}},

    // Records: their number, and the one that was read
    {213, u"vDevDiagParm44", UInt8, Read},
    {214, u"vDevDiagParm45", UInt32, Read, {.unit = u"sec"}},
    {215, u"lvcPstTimeTicks", UInt32, ReadWrite, {.unit = u"sec"}},
    {216, u"lvcPstResponseTime", Int16, ReadWrite, {.unit = u"sec"}},
    {217, u"lvcPstDeadTime", Int16, ReadWrite, {.unit = u"sec"}},
    {218, u"lvcPstResultCode", UInt16},
    {219, u"lvPstLogDataIdx", Index8, ReadWrite, {.arrayId = aPstLogDataPack}},

    // Last result
    {220, u"lvLastPstTimeTicks", UInt32, ReadWrite, {.unit = u"sec"}},
    {221, u"lvLastPstResponseTime", Float, ReadWrite, {.format = u"%.1f", .unit = u"sec"}},
    {222, u"lvLastPstDeadTime", Float, ReadWrite, {.format = u"%.1f", .unit = u"sec"}},
    {223, u"lvLastPstResultCode", UInt16},
    {224, u"lvPstLogDataPackIdx", UInt8, None},

    // Settings as a test run reads them
    {225, u"vDevDiagParm4B", Float, ReadWrite, {.unit = u"Percent", .range = {0, 100}}},
    {226, u"vDevDiagParm4C", Float, ReadWrite, {.unit = u"Percent", .range = {0, 100}}},
    {227, u"vDevDiagParm4D", Float, ReadWrite, {.unit = u"sec", .range = {0, 100}}},
    {228, u"vDevDiagParm4E", Float, ReadWrite, {.unit = u"sec", .range = {1, 600}}},
    {229, u"vDevDiagParm4F", Float, ReadWrite, {.unit = u"Percent", .range = {0, 100}}},
    {230, u"vDevDiagParm50", Float, ReadWrite, {.unit = u"Percent", .range = {0, 100}}},

    // The counter that a reset clears
    {231, u"vDevDiagParm51", UInt8},

    // Result record
    {232, u"lvPstResultIndex", UInt8, Read},
    {233, u"lvPstTimeTicks", UInt32, Read, {.unit = u"sec"}},
    {234, u"lvPstResponseTime", Float, Read, {.format = u"%5.1f", .unit = u"sec"}},
    {235, u"lvPstDeadTime", Float, Read, {.format = u"%5.1f", .unit = u"sec"}},
    {236, u"lvPstResultCode", UInt16, Read},
    {237, u"lvPstLogMessage", Ascii, Read, {.length = 80}},
};

} // namespace

// The fourth table in deviceParameters, so the values of these rows lie between those of
// diagnostics and calibration in a stored instance.
constinit const ParameterTable partialStrokeTest = rows;
