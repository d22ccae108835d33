#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

/// They say which of its two choices an option has in this variant of the device.
constexpr std::int32_t variant[] = {vDevInfoParm00, vDevInfoParm01};

constexpr ParameterDefinition rows[] = {
    {307, u"vDevCfgParm00", Enum8, ReadWrite, {.values = noYes}},
    {308, u"vDevCfgParm01", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {309, u"vDevCfgParm02", UInt16},
    {310, u"vDevCfgParm03", UInt16},
    {311, u"vDevCfgParm04", UInt16},
    {312, u"vDevCfgParm05", UInt16},
    {313, u"vDevCfgParm06", UInt16},
    {314, u"vDevCfgParm07", UInt16},
    {315, u"lvDevCfgParmIdx", Index8, ReadWrite, {.arrayId = avDevCfgParm}},
    {316, u"vDevCfgParm08", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {317, u"vDevCfgParm09", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {318, u"vDevCfgParm0A", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {319, u"vDevCfgParm0B", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {320, u"vDevCfgParm0C", Enum8, ReadWrite, {.values = Choices<0, 1, 2>}},
    {321, u"vDevCfgParm0D", Enum8, ReadWrite, {.meaningParameters = variant, .values = Choices<0, 1>}},
    {322, u"vDevCfgParm0E", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {323, u"vDevCfgParm0F", Enum8, ReadWrite, {.values = Choices<0, 1, 2, 3, 4>}},
    {324, u"vDevCfgParm10", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {325, u"vDevCfgParm11", Enum8, ReadWrite, {.values = Choices<0, 11, 12, 13, 14, 15, 16, 37, 144, 147, 148, 149>}},
    {326, u"vDevCfgParm12", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {327, u"vDevCfgParm13", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1, 2, 3>}},
    {328, u"vDevCfgParm14", Enum8, ReadWrite, {.values = Choices<0>}},
    {329, u"vDevCfgParm15", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {330, u"vDevCfgParm16", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {331, u"vDevCfgParm17", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1, 2>}},
    {332, u"vDevCfgParm18", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {333, u"vDevCfgParm19", Enum8, ReadWrite, {.values = Choices<0, 11, 12, 13, 14, 15, 16, 37, 144, 147, 148, 149>}},
    {334, u"vDevCfgParm1A", Enum8, ReadWrite, {.values = ChoicesWithHelp<0, 1>}},
    {335, u"lvDevCfgEnumIdx", Index8, ReadWrite, {.arrayId = avDevCfgEnum}},
};

} // namespace

constinit const ParameterTable configuration = rows;
