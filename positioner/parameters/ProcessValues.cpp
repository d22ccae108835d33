/*
 * Describes the seven live quantities of the positioner, from the actual position to the setpoint.
 * Each quantity is a block of rows that starts with the value and its unit, and adds its
 * classification, quality, limit and family status, a simulation switch, its limits, damping and
 * serial number. The lists of codes are shared between blocks, so a change to one list reaches
 * every block that uses it. Some rows refer to others by an identifier from ParameterIds, as the
 * temperature does for its unit. The finished rows are published as one table.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// The unit rows with this list are read-only and know one code. It agrees with the fixed Percent
// unit on the value rows of the actual position, the deviation and the target position, so change
// both together.
constexpr CPossibleEnumValue percent[] = {
    {57, u"Percent", u"percent_help"},
};

// Used for the actual position alone; the other six quantities take notClassified.
constexpr CPossibleEnumValue valveActuator[] = {
    {91, u"valve_actuator_classification"},
};

// A list with one entry still gives code 0 a text, so that a row which is always unclassified
// shows words and not a bare number.
constexpr CPossibleEnumValue notClassified[] = {
    {0, u"device_variable_not_classified"},
};

constexpr CPossibleEnumValue noUnit[] = {
    {251, u"none"},
};

// vTempUnit can be written, and vTemp takes its unit from that row: code 32 labels the temperature
// degC, and 33 labels it degF. By the rule that the first entry is the initial one, degC is the
// start value.
constexpr CPossibleEnumValue temperatureUnits[] = {
    {32, u"degC", u"degrees_celsius_help"},
    {33, u"degF", u"degrees_fahrenheit_help"},
};

// Percent stands first although 57 is above 39, because the first entry is the initial value;
// sorting the list by code would change it. vSpUnit is read-only, so the choice between the two
// comes from the device, and vSp follows it.
constexpr CPossibleEnumValue setpointUnits[] = {
    {57, u"Percent", u"percent_help"},
    {39, u"*_39_EnumDescr", u"*_39_EnumHelp"},
};

constexpr ParameterDefinition rows[] = {
    // Actual position
    {4, u"vApValue", Float, Read, {.format = u"%5.1f", .unit = u"Percent", .isDynamic = true}},
    {5, u"vApUnits", Enum8, Read, {.values = percent}},
    {6, u"vApUSL", Float, Read, {.format = u"%5.1f"}},
    {7, u"vApLSL", Float, Read, {.format = u"%5.1f"}},
    {8, u"vApMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {9, u"vApDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {10, u"vApSerialNumber", UInt24, Read, {.format = u"%7d"}},
    {11, u"vApClassification", Enum8, Read, {.values = valveActuator, .help = u"classification_help"}},
    {12, u"vApPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {13, u"vApLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {14, u"vApStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {15, u"vApSimulated", Enum8, Write, {.values = simulation}},

    // Deviation between target and actual position
    {16, u"vDeviationValue", Float, Read, {.format = u"%5.1f", .unit = u"Percent", .isDynamic = true}},
    {17, u"vDeviationUnit", Enum8, Read, {.values = percent}},
    {18, u"vDeviationClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {19, u"vDeviationPDQ", Enum8, Read,
     {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {20, u"vDeviationLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {21, u"vDeviationStatus", BitEnum8, Read,
     {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {22, u"vDeviationSimulated", Enum8, Write, {.values = simulation}},
    {23, u"vDeviationUSL", Float, Read, {.format = u"%5.1f"}},
    {24, u"vDeviationLSL", Float, Read, {.format = u"%5.1f"}},
    {25, u"vDeviationMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {26, u"vDeviationDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {27, u"vDeviationSerialNumber", UInt24, Read, {.format = u"%7d"}},

    // Manipulated variable
    {28, u"vMv", Float, Read, {.format = u"%5.1f", .unit = u"Percent", .isDynamic = true}},
    {29, u"vMvUnit", Enum8, Read, {.values = noUnit}},
    {30, u"vMvClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {31, u"vMvPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {32, u"vMvLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {33, u"vMvStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {34, u"vMvSimulated", Enum8, Write, {.values = simulation}},
    {35, u"vMvUSL", Float, Read, {.format = u"%5.1f"}},
    {36, u"vMvLSL", Float, Read, {.format = u"%5.1f"}},
    {37, u"vMvMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {38, u"vMvDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {39, u"vMvSerialNumber", UInt24, Read, {.format = u"%7d"}},

    // I value of the controller
    {40, u"vIv", Float, Read, {.format = u"%7.3f", .isDynamic = true}},
    {41, u"vIvUnit", Enum8, Read, {.values = noUnit}},
    {42, u"vIvMin", Float, Read, {.format = u"%7.3f"}},
    {43, u"vIvMax", Float, Read, {.format = u"%7.3f"}},
    {44, u"vIvLatency", Float, ReadWrite, {.format = u"%5.1f", .unit = u"sec", .range = {0, 60}}},
    {45, u"vIvClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {46, u"vIvPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {47, u"vIvLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {48, u"vIvStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {49, u"vIvSimulated", Enum8, Write, {.values = simulation}},
    {50, u"vIvUSL", Float, Read, {.format = u"%5.1f"}},
    {51, u"vIvLSL", Float, Read, {.format = u"%5.1f"}},
    {52, u"vIvMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {53, u"vIvDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {54, u"vIvSerialNumber", UInt24, Read, {.format = u"%7d"}},

    // Target position
    {55, u"vTp", Float, Read, {.format = u"%5.1f", .unit = u"Percent", .isDynamic = true, .range = {0, 110}}},
    {56, u"vTpUnit", Enum8, Read, {.values = percent}},
    {57, u"vTpClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {58, u"vTpPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {59, u"vTpLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {60, u"vTpStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {61, u"vTpSimulated", Enum8, Write, {.values = simulation}},
    {62, u"vTpUSL", Float, Read, {.format = u"%5.1f"}},
    {63, u"vTpLSL", Float, Read, {.format = u"%5.1f"}},
    {64, u"vTpMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {65, u"vTpDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {66, u"vTpSerialNumber", UInt24, Read, {.format = u"%7d"}},

    // Temperature
    {67, u"vTemp", Float, Read, {.format = u"%5.1f", .unitParameter = vTempUnit, .isDynamic = true}},
    {68, u"vTempUnit", Enum8, ReadWrite, {.values = temperatureUnits}},
    {69, u"vTempClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {70, u"vTempPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {71, u"vTempLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {72, u"vTempStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {73, u"vTempSimulated", Enum8, Write, {.values = simulation}},
    {74, u"vTempUSL", Float, Read, {.format = u"%5.1f"}},
    {75, u"vTempLSL", Float, Read, {.format = u"%5.1f"}},
    {76, u"vTempMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {77, u"vTempDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {78, u"vTempSerialNumber", UInt24, Read, {.format = u"%7d"}},

    // Setpoint
    {79, u"vSp", Float, ReadWrite,
     {.format = u"%5.1f",
      .unitParameter = vSpUnit,
      .choiceParameter = vSpSimulated,
      .isDynamic = true,
      .range = {0, 110}}},
    {80, u"vSpUnit", Enum8, Read, {.values = setpointUnits}},
    {81, u"vSpClassification", Enum8, Read, {.values = notClassified, .help = u"classification_help"}},
    {82, u"vSpPDQ", Enum8, Read, {.isDynamic = true, .values = dataQuality, .help = u"process_data_quality_help"}},
    {83, u"vSpLS", Enum8, Read, {.isDynamic = true, .values = limitStatus, .help = u"limit_status_help"}},
    {84, u"vSpStatus", BitEnum8, Read, {.isDynamic = true, .values = familyStatus, .help = u"family_status_help"}},
    {85, u"vSpSimulated", Enum8, Write, {.values = simulation}},
    {86, u"vSpUSL", Float, Read, {.format = u"%5.1f"}},
    {87, u"vSpLSL", Float, Read, {.format = u"%5.1f"}},
    {88, u"vSpMinimumSpan", Float, Read, {.format = u"%5.1f"}},
    {89, u"vSpDampingValue", Float, Read, {.format = u"%.1f", .unit = u"sec"}},
    {90, u"vSpSerialNumber", UInt24, Read, {.format = u"%7d"}},
};

} // namespace

// The first table in deviceParameters, so these 87 values open a stored instance. A row added,
// dropped or moved here shifts the values of every table behind it.
constinit const ParameterTable processValues = rows;
