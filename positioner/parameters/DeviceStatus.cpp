#include "positioner/parameters/NumberedKey.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

/// Names a bit that doesn't say how well the device works, so it reports nothing bad.
struct Harmless
{
    std::uint32_t number = 0;
};

/// Lists the bits that the device defines. Their numbers count from 1.
template <KeyPart Byte, Harmless Exception, std::uint32_t... Numbers>
constexpr CPossibleEnumValue definedBits[] = {
    {1U << (Numbers - 1), NumberedKey<Byte, Numbers>, NumberedKey<Byte, Numbers, u"_Help">,
     Numbers == Exception.number ? BitClass::Ok : BitClass::FunctionCheck}...};

template <KeyPart Byte>
constexpr CPossibleEnumValue undefinedBits[] = {
    {0x01, NumberedKey<Byte, 1>}, {0x02, NumberedKey<Byte, 2>}, {0x04, NumberedKey<Byte, 3>},
    {0x08, NumberedKey<Byte, 4>}, {0x10, NumberedKey<Byte, 5>}, {0x20, NumberedKey<Byte, 6>},
    {0x40, NumberedKey<Byte, 7>}, {0x80, NumberedKey<Byte, 8>},
};

constexpr ParameterDefinition rows[] = {
    {734, u"device_specific_status_0", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat0_", Harmless{}, 1, 2, 3, 4, 5, 6, 7, 8>,
      .help = u"field_device_status_0_help"}},
    {735, u"device_specific_status_1", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat1_", Harmless{}, 1, 2, 3, 4, 5, 6, 7, 8>,
      .label = u"*", .help = u"field_device_status_1_help"}},
    {736, u"device_specific_status_2", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat2_", Harmless{3}, 1, 2, 3, 4, 5, 6, 7, 8>,
      .label = u"*", .help = u"field_device_status_2_help"}},
    {737, u"device_specific_status_3", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat3_", Harmless{}, 1, 5, 6, 7, 8>,
      .label = u"*", .help = u"field_device_status_3_help"}},
    {738, u"device_specific_status_4", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat4_", Harmless{1}, 1, 2, 3, 4, 5, 6, 7, 8>,
      .label = u"*", .help = u"field_device_status_4_help"}},
    {739, u"device_specific_status_5", BitEnum8, Read,
     {.isDynamic = true, .values = definedBits<u"fld_dev_stat5_", Harmless{}, 1, 2>,
      .label = u"*", .help = u"field_device_status_5_help"}},
    {740, u"device_specific_status_14", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat14_">,
      .label = u"*", .help = u"field_device_status_14_help"}},
    {741, u"device_specific_status_15", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat15_">,
      .label = u"*", .help = u"field_device_status_15_help"}},
    {742, u"device_specific_status_16", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat16_">,
      .label = u"*", .help = u"field_device_status_16_help"}},
    {743, u"device_specific_status_17", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat17_">,
      .label = u"*", .help = u"field_device_status_17_help"}},
    {744, u"device_specific_status_18", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat18_">,
      .label = u"*", .help = u"field_device_status_18_help"}},
    {745, u"device_specific_status_19", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat19_">,
      .label = u"*", .help = u"field_device_status_19_help"}},
    {746, u"device_specific_status_20", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat20_">,
      .label = u"*", .help = u"field_device_status_20_help"}},
    {747, u"device_specific_status_21", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat21_">,
      .label = u"*", .help = u"field_device_status_21_help"}},
    {748, u"device_specific_status_22", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat22_">,
      .label = u"*", .help = u"field_device_status_22_help"}},
    {749, u"device_specific_status_23", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat23_">,
      .label = u"*", .help = u"field_device_status_23_help"}},
    {750, u"device_specific_status_24", BitEnum8, Read,
     {.isDynamic = true, .values = undefinedBits<u"fld_dev_stat24_">,
      .label = u"*", .help = u"field_device_status_24_help"}},
};

} // namespace

constinit const ParameterTable deviceStatus = rows;
