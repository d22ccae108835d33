/*
 * Describes the polling address, tag and device status. The list of addresses is generated at
 * compile time, while the status bits are written out. Labels and help use keys common to all HART
 * devices, not keys of this positioner.
 */
#include "positioner/parameters/NumberedKey.h"
#include "positioner/parameters/ParameterTables.h"

#include <array>
#include <utility>

namespace {

using enum EValueType;
using enum ParameterHandling;

// NumberedKey needs its number as a template argument, which a loop variable cannot be. The
// sequence therefore supplies 0 to 63 as a pack, and the array takes its size from it, with keys
// from DIGIT_0 to DIGIT_63.
constexpr auto pollingAddresses = []<std::uint32_t... Address>(std::integer_sequence<std::uint32_t, Address...>) {
    return std::array{CPossibleEnumValue{Address, NumberedKey<u"DIGIT_", Address>}...};
}(std::make_integer_sequence<std::uint32_t, 64>());

// One entry for each bit of the status byte, so several can apply at once: 0x81 means both
// device_malfunction and PV_out_of_limits.
constexpr CPossibleEnumValue fieldDeviceStatus[] = {
    {0x01, u"PV_out_of_limits", u"", BitClass::FunctionCheck},
    {0x02, u"Non_PV_out_of_limits", u"", BitClass::FunctionCheck},
    {0x04, u"PV_analog_output_saturated", u"", BitClass::FunctionCheck},
    {0x08, u"PV_analog_output_fixed", u"", BitClass::FunctionCheck},
    {0x10, u"more_status_available", u"", BitClass::FunctionCheck},
    {0x20, u"cold_start", u"", BitClass::FunctionCheck},
    {0x40, u"configuration_changed", u"", BitClass::FunctionCheck},
    {0x80, u"device_malfunction", u"", BitClass::FunctionCheck},
};

// The tag has 8 characters; packed ASCII puts four into three bytes, so it takes 6 bytes in a HART
// message.
constexpr ParameterDefinition rows[] = {
    {1, u"polling_address", Enum8, ReadWrite,
     {.values = pollingAddresses, .label = u"STANDARD_HART_ADDRESS_LABEL", .help = u"STANDARD_HART_ADDRESS_HELP"}},
    {2, u"tag", PackedAscii, ReadWrite,
     {.length = 8, .label = u"STANDARD_HART_TAG_LABEL", .help = u"STANDARD_HART_TAG_HELP"}},
    {0, u"device_status", BitEnum8, Read,
     {.isDynamic = true, .values = fieldDeviceStatus, .label = u"STANDARD_HART_DEVICE_STATUS_LABEL",
      .help = u"FIELD_DEVICE_STATUS_HELP", .itemsPerLine = 3}},
};

} // namespace

// Not part of deviceParameters, so code that walks the device's own tables does not meet these
// rows.
constinit const ParameterTable standardHartParameters = rows;
