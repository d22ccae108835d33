#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

constexpr CPossibleEnumValue deviceStatus0[] = {
    {0x01, u"fld_dev_stat0_1", u"fld_dev_stat0_1_Help", BitClass::FunctionCheck},
    {0x02, u"fld_dev_stat0_2", u"fld_dev_stat0_2_Help", BitClass::FunctionCheck},
    {0x04, u"fld_dev_stat0_3", u"fld_dev_stat0_3_Help", BitClass::FunctionCheck},
    {0x08, u"fld_dev_stat0_4", u"fld_dev_stat0_4_Help", BitClass::FunctionCheck},
    {0x10, u"fld_dev_stat0_5", u"fld_dev_stat0_5_Help", BitClass::FunctionCheck},
    {0x20, u"fld_dev_stat0_6", u"fld_dev_stat0_6_Help", BitClass::FunctionCheck},
    {0x40, u"fld_dev_stat0_7", u"fld_dev_stat0_7_Help", BitClass::FunctionCheck},
    {0x80, u"fld_dev_stat0_8", u"fld_dev_stat0_8_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus1[] = {
    {0x01, u"fld_dev_stat1_1", u"fld_dev_stat1_1_Help", BitClass::FunctionCheck},
    {0x02, u"fld_dev_stat1_2", u"fld_dev_stat1_2_Help", BitClass::FunctionCheck},
    {0x04, u"fld_dev_stat1_3", u"fld_dev_stat1_3_Help", BitClass::FunctionCheck},
    {0x08, u"fld_dev_stat1_4", u"fld_dev_stat1_4_Help", BitClass::FunctionCheck},
    {0x10, u"fld_dev_stat1_5", u"fld_dev_stat1_5_Help", BitClass::FunctionCheck},
    {0x20, u"fld_dev_stat1_6", u"fld_dev_stat1_6_Help", BitClass::FunctionCheck},
    {0x40, u"fld_dev_stat1_7", u"fld_dev_stat1_7_Help", BitClass::FunctionCheck},
    {0x80, u"fld_dev_stat1_8", u"fld_dev_stat1_8_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus2[] = {
    {0x01, u"fld_dev_stat2_1", u"fld_dev_stat2_1_Help", BitClass::FunctionCheck},
    {0x02, u"fld_dev_stat2_2", u"fld_dev_stat2_2_Help", BitClass::FunctionCheck},
    {0x04, u"fld_dev_stat2_3", u"fld_dev_stat2_3_Help"},
    {0x08, u"fld_dev_stat2_4", u"fld_dev_stat2_4_Help", BitClass::FunctionCheck},
    {0x10, u"fld_dev_stat2_5", u"fld_dev_stat2_5_Help", BitClass::FunctionCheck},
    {0x20, u"fld_dev_stat2_6", u"fld_dev_stat2_6_Help", BitClass::FunctionCheck},
    {0x40, u"fld_dev_stat2_7", u"fld_dev_stat2_7_Help", BitClass::FunctionCheck},
    {0x80, u"fld_dev_stat2_8", u"fld_dev_stat2_8_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus3[] = {
    {0x01, u"fld_dev_stat3_1", u"fld_dev_stat3_1_Help", BitClass::FunctionCheck},
    {0x10, u"fld_dev_stat3_5", u"fld_dev_stat3_5_Help", BitClass::FunctionCheck},
    {0x20, u"fld_dev_stat3_6", u"fld_dev_stat3_6_Help", BitClass::FunctionCheck},
    {0x40, u"fld_dev_stat3_7", u"fld_dev_stat3_7_Help", BitClass::FunctionCheck},
    {0x80, u"fld_dev_stat3_8", u"fld_dev_stat3_8_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus4[] = {
    {0x01, u"fld_dev_stat4_1", u"fld_dev_stat4_1_Help"},
    {0x02, u"fld_dev_stat4_2", u"fld_dev_stat4_2_Help", BitClass::FunctionCheck},
    {0x04, u"fld_dev_stat4_3", u"fld_dev_stat4_3_Help", BitClass::FunctionCheck},
    {0x08, u"fld_dev_stat4_4", u"fld_dev_stat4_4_Help", BitClass::FunctionCheck},
    {0x10, u"fld_dev_stat4_5", u"fld_dev_stat4_5_Help", BitClass::FunctionCheck},
    {0x20, u"fld_dev_stat4_6", u"fld_dev_stat4_6_Help", BitClass::FunctionCheck},
    {0x40, u"fld_dev_stat4_7", u"fld_dev_stat4_7_Help", BitClass::FunctionCheck},
    {0x80, u"fld_dev_stat4_8", u"fld_dev_stat4_8_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus5[] = {
    {0x01, u"fld_dev_stat5_1", u"fld_dev_stat5_1_Help", BitClass::FunctionCheck},
    {0x02, u"fld_dev_stat5_2", u"fld_dev_stat5_2_Help", BitClass::FunctionCheck},
};

constexpr CPossibleEnumValue deviceStatus14[] = {
    {0x01, u"fld_dev_stat14_1"},
    {0x02, u"fld_dev_stat14_2"},
    {0x04, u"fld_dev_stat14_3"},
    {0x08, u"fld_dev_stat14_4"},
    {0x10, u"fld_dev_stat14_5"},
    {0x20, u"fld_dev_stat14_6"},
    {0x40, u"fld_dev_stat14_7"},
    {0x80, u"fld_dev_stat14_8"},
};

constexpr CPossibleEnumValue deviceStatus15[] = {
    {0x01, u"fld_dev_stat15_1"},
    {0x02, u"fld_dev_stat15_2"},
    {0x04, u"fld_dev_stat15_3"},
    {0x08, u"fld_dev_stat15_4"},
    {0x10, u"fld_dev_stat15_5"},
    {0x20, u"fld_dev_stat15_6"},
    {0x40, u"fld_dev_stat15_7"},
    {0x80, u"fld_dev_stat15_8"},
};

constexpr CPossibleEnumValue deviceStatus16[] = {
    {0x01, u"fld_dev_stat16_1"},
    {0x02, u"fld_dev_stat16_2"},
    {0x04, u"fld_dev_stat16_3"},
    {0x08, u"fld_dev_stat16_4"},
    {0x10, u"fld_dev_stat16_5"},
    {0x20, u"fld_dev_stat16_6"},
    {0x40, u"fld_dev_stat16_7"},
    {0x80, u"fld_dev_stat16_8"},
};

constexpr CPossibleEnumValue deviceStatus17[] = {
    {0x01, u"fld_dev_stat17_1"},
    {0x02, u"fld_dev_stat17_2"},
    {0x04, u"fld_dev_stat17_3"},
    {0x08, u"fld_dev_stat17_4"},
    {0x10, u"fld_dev_stat17_5"},
    {0x20, u"fld_dev_stat17_6"},
    {0x40, u"fld_dev_stat17_7"},
    {0x80, u"fld_dev_stat17_8"},
};

constexpr CPossibleEnumValue deviceStatus18[] = {
    {0x01, u"fld_dev_stat18_1"},
    {0x02, u"fld_dev_stat18_2"},
    {0x04, u"fld_dev_stat18_3"},
    {0x08, u"fld_dev_stat18_4"},
    {0x10, u"fld_dev_stat18_5"},
    {0x20, u"fld_dev_stat18_6"},
    {0x40, u"fld_dev_stat18_7"},
    {0x80, u"fld_dev_stat18_8"},
};

constexpr CPossibleEnumValue deviceStatus19[] = {
    {0x01, u"fld_dev_stat19_1"},
    {0x02, u"fld_dev_stat19_2"},
    {0x04, u"fld_dev_stat19_3"},
    {0x08, u"fld_dev_stat19_4"},
    {0x10, u"fld_dev_stat19_5"},
    {0x20, u"fld_dev_stat19_6"},
    {0x40, u"fld_dev_stat19_7"},
    {0x80, u"fld_dev_stat19_8"},
};

constexpr CPossibleEnumValue deviceStatus20[] = {
    {0x01, u"fld_dev_stat20_1"},
    {0x02, u"fld_dev_stat20_2"},
    {0x04, u"fld_dev_stat20_3"},
    {0x08, u"fld_dev_stat20_4"},
    {0x10, u"fld_dev_stat20_5"},
    {0x20, u"fld_dev_stat20_6"},
    {0x40, u"fld_dev_stat20_7"},
    {0x80, u"fld_dev_stat20_8"},
};

constexpr CPossibleEnumValue deviceStatus21[] = {
    {0x01, u"fld_dev_stat21_1"},
    {0x02, u"fld_dev_stat21_2"},
    {0x04, u"fld_dev_stat21_3"},
    {0x08, u"fld_dev_stat21_4"},
    {0x10, u"fld_dev_stat21_5"},
    {0x20, u"fld_dev_stat21_6"},
    {0x40, u"fld_dev_stat21_7"},
    {0x80, u"fld_dev_stat21_8"},
};

constexpr CPossibleEnumValue deviceStatus22[] = {
    {0x01, u"fld_dev_stat22_1"},
    {0x02, u"fld_dev_stat22_2"},
    {0x04, u"fld_dev_stat22_3"},
    {0x08, u"fld_dev_stat22_4"},
    {0x10, u"fld_dev_stat22_5"},
    {0x20, u"fld_dev_stat22_6"},
    {0x40, u"fld_dev_stat22_7"},
    {0x80, u"fld_dev_stat22_8"},
};

constexpr CPossibleEnumValue deviceStatus23[] = {
    {0x01, u"fld_dev_stat23_1"},
    {0x02, u"fld_dev_stat23_2"},
    {0x04, u"fld_dev_stat23_3"},
    {0x08, u"fld_dev_stat23_4"},
    {0x10, u"fld_dev_stat23_5"},
    {0x20, u"fld_dev_stat23_6"},
    {0x40, u"fld_dev_stat23_7"},
    {0x80, u"fld_dev_stat23_8"},
};

constexpr CPossibleEnumValue deviceStatus24[] = {
    {0x01, u"fld_dev_stat24_1"},
    {0x02, u"fld_dev_stat24_2"},
    {0x04, u"fld_dev_stat24_3"},
    {0x08, u"fld_dev_stat24_4"},
    {0x10, u"fld_dev_stat24_5"},
    {0x20, u"fld_dev_stat24_6"},
    {0x40, u"fld_dev_stat24_7"},
    {0x80, u"fld_dev_stat24_8"},
};

constexpr ParameterDefinition rows[] = {
    {734, u"device_specific_status_0", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus0, .help = u"field_device_status_0_help"}},
    {735, u"device_specific_status_1", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus1, .label = u"*", .help = u"field_device_status_1_help"}},
    {736, u"device_specific_status_2", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus2, .label = u"*", .help = u"field_device_status_2_help"}},
    {737, u"device_specific_status_3", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus3, .label = u"*", .help = u"field_device_status_3_help"}},
    {738, u"device_specific_status_4", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus4, .label = u"*", .help = u"field_device_status_4_help"}},
    {739, u"device_specific_status_5", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus5, .label = u"*", .help = u"field_device_status_5_help"}},
    {740, u"device_specific_status_14", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus14, .label = u"*", .help = u"field_device_status_14_help"}},
    {741, u"device_specific_status_15", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus15, .label = u"*", .help = u"field_device_status_15_help"}},
    {742, u"device_specific_status_16", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus16, .label = u"*", .help = u"field_device_status_16_help"}},
    {743, u"device_specific_status_17", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus17, .label = u"*", .help = u"field_device_status_17_help"}},
    {744, u"device_specific_status_18", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus18, .label = u"*", .help = u"field_device_status_18_help"}},
    {745, u"device_specific_status_19", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus19, .label = u"*", .help = u"field_device_status_19_help"}},
    {746, u"device_specific_status_20", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus20, .label = u"*", .help = u"field_device_status_20_help"}},
    {747, u"device_specific_status_21", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus21, .label = u"*", .help = u"field_device_status_21_help"}},
    {748, u"device_specific_status_22", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus22, .label = u"*", .help = u"field_device_status_22_help"}},
    {749, u"device_specific_status_23", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus23, .label = u"*", .help = u"field_device_status_23_help"}},
    {750, u"device_specific_status_24", BitEnum8, Read,
     {.isDynamic = true, .values = deviceStatus24, .label = u"*", .help = u"field_device_status_24_help"}},
};

} // namespace

constinit const ParameterTable deviceStatus = rows;
