#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

/// It says how many bits the position sensor has.
constexpr std::int32_t sensorVariant[] = {vDevInfoParm01};

constexpr ParameterDefinition rows[] = {
    // Device information
    {238, u"vDevInfoParm00", Enum16, Read, {.values = ChoicesWithHelp<50, 51>}},
    {239, u"vDevInfoParm01", Enum16, Read, {.values = ChoicesWithHelp<1, 2>}},
    {240, u"vDevInfoParm02", UInt16, Read, {.format = u"%6.2f", .unit = u"*_ConstantUnit", .scale = 0.01}},
    {241, u"vDevInfoParm03", UInt16, Read, {.format = u"%6.2f", .unit = u"*_ConstantUnit", .scale = 0.01}},
    {242, u"lvDevInfoParmIdx", Index8, ReadWrite, {.arrayId = avDevInfoParmSet}},

    // Calibration
    {243, u"vDevCalibParm00", UInt16, ReadWrite, {.meaningParameters = sensorVariant, .range = {0, 4095}}},
    {244, u"vDevCalibParm01", UInt16, ReadWrite, {.meaningParameters = sensorVariant, .range = {0, 4095}}},
    {245, u"vDevCalibParm02", UInt16, ReadWrite, {.range = {0, 4095}}},
    {246, u"vDevCalibParm03", UInt16, ReadWrite, {.range = {0, 4095}}},
    {247, u"vDevCalibParm04", UInt16, ReadWrite, {.range = {0, 4095}}},
    {248, u"vDevCalibParm05", UInt16, ReadWrite, {.range = {0, 4095}}},
    {249, u"vDevCalibParm06", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.1, .range = {38, 205}}},
    {250, u"vDevCalibParm07", Int16, ReadWrite,
     {.format = u"%5.1f", .unit = u"*_ConstantUnit", .scale = 0.1, .range = {38, 205}}},
    {251, u"lvDevCalibParmIdx", Index8, ReadWrite, {.arrayId = avDevCalibParm}},
    {252, u"vDevCalibParm08", Float, Read, {.format = u"%6.2f", .unit = u"sec"}},
    {253, u"vDevCalibParm09", Float, Read, {.format = u"%6.2f", .unit = u"sec"}},
};

} // namespace

constinit const ParameterTable calibration = rows;
