/*
 * Builds one constant table of 48 device parameters, with the ids 686 to 733. The named value
 * lists come first, because the rows below refer to them; a few more lists, such as noYes and
 * lockCodes, come from the included headers. Each row joins an id, a name, a value type and a
 * handling with optional attributes. Only the table at the end is meant for other files: the
 * unnamed namespace keeps the lists and rows local, so their short names cannot clash with equal
 * names elsewhere.
 */
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using namespace ParameterIds;
using enum EValueType;
using enum ParameterHandling;

// The number in front is the value itself, not a position. Nothing is listed for 5, so the sixth
// entry, at index 5, belongs to the value 6. An entry added or moved here must keep its own
// number.
constexpr CPossibleEnumValue physicalSignaling[] = {
    {0, u"bell_202_current"},
    {1, u"bell_202_voltage"},
    {2, u"rs_485"},
    {3, u"rs_232"},
    {4, u"*_4_EnumDescr"},
    {6, u"special"},
};

// Only 0 has an entry, so the list gives no text for another value that a device may report as its
// operating mode.
constexpr CPossibleEnumValue operatingModes[] = {
    {0, u"reserved"},
};

// Each number is a mask with one bit, as the row that uses the list is a BitEnum8. A value of 0x41
// is 0x40 plus 0x01, and so means psk_capable_device and Multisens_Dev together. The bits 0x10 and
// 0x20 have no entry.
constexpr CPossibleEnumValue deviceFlags[] = {
    {0x01, u"Multisens_Dev"},
    {0x02, u"EEPROM_Ctrl"},
    {0x04, u"protocol_bridge_device"},
    {0x08, u"*_8_BitEnumDescr"},
    {0x40, u"psk_capable_device"},
    {0x80, u"psk_loop_current_disabled"},
};

// The members are filled by position, so the third one has to be written out wherever the fourth,
// the class of the bit, is given. The bits 0x02 and 0x04 leave the class at its default. A value
// of 0x09 therefore sets two bits of the class FunctionCheck, and a value of 0x06 sets none.
constexpr CPossibleEnumValue extendedDeviceStatus[] = {
    {0x01, u"*_1_BitEnumDescr", u"", BitClass::FunctionCheck},
    {0x02, u"*_2_BitEnumDescr"},
    {0x04, u"*_4_BitEnumDescr"},
    {0x08, u"*_8_BitEnumDescr", u"", BitClass::FunctionCheck},
    {0x10, u"*_16_BitEnumDescr", u"", BitClass::FunctionCheck},
    {0x20, u"*_32_BitEnumDescr", u"", BitClass::FunctionCheck},
};

// The texts are spelled like the first four of extendedDeviceStatus, but the classes differ: here
// 0x08 has no FunctionCheck, and only 0x01 does. The two lists cannot replace each other.
constexpr CPossibleEnumValue standardizedStatus1[] = {
    {0x01, u"*_1_BitEnumDescr", u"", BitClass::FunctionCheck},
    {0x02, u"*_2_BitEnumDescr"},
    {0x04, u"*_4_BitEnumDescr"},
    {0x08, u"*_8_BitEnumDescr"},
};

// These masks describe the state that is read through lock_device_status_code. The codes that are
// written to lock the device are a separate list, lockCodes, used by lock_device_code. A value of
// 0x05 combines device_is_locked and locked_by_primary_master.
constexpr CPossibleEnumValue lockStatus[] = {
    {0x01, u"device_is_locked"},
    {0x02, u"lock_is_permanent"},
    {0x04, u"locked_by_primary_master"},
    {0x08, u"*_8_BitEnumDescr"},
    {0x10, u"*_16_BitEnumDescr"},
};

// These are whole codes and not masks, as the row is an Enum8: 3 means passed_parameter_too_large,
// not a mixture of 1 and 2, and 33 has nothing to do with 32. The numbers have gaps, so a code has
// to be looked up by its value.
constexpr CPossibleEnumValue responseCodes[] = {
    {0, u"success"},
    {2, u"invalid_selection"},
    {3, u"passed_parameter_too_large"},
    {4, u"passed_parameter_too_small"},
    {5, u"too_few_data_bytes_recieved"},
    {6, u"xmtr_specific_command_error"},
    {7, u"in_write_protect_mode"},
    {16, u"access_restricted"},
    {32, u"busy"},
    {33, u"delayed_response_initiated"},
    {34, u"delayed_response_running"},
    {35, u"delayed_response_dead"},
    {36, u"delayed_response_conflict"},
    {64, u"Command_not_implemented"},
};

// Unlike the response codes, these are bits that can occur together: 0x48 reports a longitudinal
// and a vertical parity error at once. The bits 0x01, 0x04 and 0x80 have no entry.
constexpr CPossibleEnumValue communicationErrors[] = {
    {0x02, u"buffer_overflow"},
    {0x08, u"longitudinal_parity_error"},
    {0x10, u"framing_error"},
    {0x20, u"overrun_error"},
    {0x40, u"vertical_parity_error"},
};

// The ids rise by one from row to row, without gaps or duplicates. The attributes are designated
// initializers, which C++ accepts only in the order in which the members are declared, so
// isDynamic stays in front of values, and label in front of help. An attribute that is left out
// keeps its default. The value type has to fit the list: BitEnum8 goes with masks, Enum8 and
// Enum16 with single values. The rows country_code_codes and country_code repeat the same seven
// numbers, so a change to one probably concerns the other. The rows marked isDynamic are all
// read-only.
constexpr ParameterDefinition rows[] = {
    {686, u"process_data_status", Enum8, None, {.values = dataQuality, .label = u"", .help = u""}},
    {687, u"limit_status", Enum8, None, {.values = limitStatus, .label = u"", .help = u""}},
    {688, u"device_family_status", Enum8, None, {.values = familyStatus, .label = u"", .help = u""}},
    {689, u"manufacturer_id", Enum16, Read, {.values = Choices<180>, .label = u"*", .help = u"*_code_help"}},
    {690, u"private_label_distributor", Enum16, Read, {.values = Choices<180>, .label = u"*", .help = u"*_help"}},
    {691, u"device_type", Enum16, Read,
     {.values = Choices<46091>, .label = u"*", .help = u"manufacturers_device_type_help"}},
    {692, u"write_protect", Enum8, ReadWrite, {.values = noYes, .label = u"*", .help = u"*_mode_help"}},
    {693, u"physical_signaling_code", Enum8, Read,
     {.values = physicalSignaling, .label = u"physical_signalling_code", .help = u"physical_signalling_code_help"}},
    {694, u"operatingMode", Enum8, Read,
     {.values = operatingModes, .label = u"operating_mode_1", .help = u"operating_mode_1_help"}},
    {695, u"loop_current_mode", Enum8, ReadWrite, {.values = loopCurrentModes, .label = u"*", .help = u"*_help"}},
    {696, u"device_flags", BitEnum8, Read, {.values = deviceFlags, .label = u"*", .help = u"field_device_flags_help"}},
    {697, u"device_profile", Enum8, Read, {.values = Choices<1, 2, 3, 4, 129, 130, 131, 132, 140, 141, 142, 144>}},
    {698, u"country_code_codes", Enum16, None,
     {.values = ChoicesWithHelp<21843, 19024, 17477, 18002, 17747, 21077, 17230>, .label = u"", .help = u""}},
    {699, u"master_mode_code", Enum8, None, {.values = ChoicesWithHelp<0, 1>, .label = u"", .help = u""}},
    {700, u"extended_fld_device_status", BitEnum8, Read,
     {.isDynamic = true, .values = extendedDeviceStatus, .label = u"extended_field_device_status",
      .help = u"extended_field_device_status_help"}},
    {701, u"standardized_status_0", BitEnum8, Read,
     {.isDynamic = true, .values = Bits<0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40>}},
    {702, u"standardized_status_1", BitEnum8, Read, {.isDynamic = true, .values = standardizedStatus1, .help = u""}},
    {703, u"time_set", Enum8, Write, {.values = Choices<0, 1>}},
    {704, u"real_time_clock_flag", BitEnum8, Read, {.isDynamic = true, .values = Bits<0x01, 0x02>}},
    {705, u"country_code", Enum16, ReadWrite, {.values = Choices<21843, 19024, 17477, 18002, 17747, 21077, 17230>}},
    {706, u"si_control", Enum8, ReadWrite, {.values = Choices<0, 1>}},
    {707, u"lock_device_code", Enum8, Write, {.values = lockCodes, .label = u"*", .help = u"*_help"}},
    {708, u"lock_device_status_code", BitEnum8, Read,
     {.values = lockStatus, .label = u"*", .help = u"lock_device_code_help"}},
    {709, u"response_code", Enum8, Read,
     {.values = responseCodes, .label = u"command_specific_response_code",
      .help = u"command_specific_response_code_help"}},
    {710, u"comm_status", BitEnum8, Read,
     {.isDynamic = true, .values = communicationErrors, .label = u"communications_error_summary",
      .help = u"communications_error_summary_help"}},
    {711, u"request_preambles", UInt8, Read,
     {.label = u"number_of_request_preambles", .help = u"number_of_request_preambles_help"}},
    {712, u"universal_revision", UInt8, Read, {.defaultValue = 7, .label = u"*", .help = u"*_help"}},
    {713, u"transmitter_revision", UInt8, Read, {.label = u"*", .help = u"field_device_revision_help"}},
    {714, u"software_revision", UInt8, Read, {.label = u"*", .help = u"field_device_software_revision_help"}},
    {715, u"hardware_revision", UInt8, Read, {.label = u"*", .help = u"*_help"}},
    {716, u"device_id", UInt24, Read, {.label = u"device_identification", .help = u"field_device_identification_help"}},
    {717, u"response_preambles", UInt8, ReadWrite,
     {.range = {5, 20}, .label = u"number_of_response_preambles", .help = u"number_of_response_preambles_help"}},
    {718, u"max_num_device_variables", UInt8, Read,
     {.label = u"maximum_number_of_device_variables", .help = u"maximum_number_of_device_variables_help"}},
    {719, u"config_change_counter", UInt16, Read,
     {.isDynamic = true, .label = u"configuration_change_counter", .help = u"configuration_change_counter_help"}},
    {720, u"longTag", Ascii, ReadWrite, {.length = 32, .label = u"long_tag", .help = u"long_tag_help"}},
    {721, u"device_variable_code_1", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {722, u"device_variable_code_2", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {723, u"device_variable_code_3", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {724, u"device_variable_code_4", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {725, u"device_variable_code_5", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {726, u"device_variable_code_6", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {727, u"device_variable_code_7", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {728, u"device_variable_code_8", Index8, None, {.arrayId = deviceVariables, .label = u"", .help = u""}},
    {729, u"time_stamp", UInt32, Read, {.isDynamic = true}},
    {730, u"message", PackedAscii, ReadWrite, {.length = 32, .label = u"*", .help = u"*_help"}},
    {731, u"descriptor", PackedAscii, ReadWrite, {.length = 16, .label = u"*", .help = u"discriptor_help"}},
    {732, u"date", Date, ReadWrite, {.label = u"*", .help = u"*_help"}},
    {733, u"final_assembly_number", UInt24, ReadWrite, {.label = u"*", .help = u"*_help"}},
};

} // namespace

// With constinit, the table must be initialized at compile time; if a row needed code at start-up,
// this line would no longer compile. Other static objects can thus use the table in their own
// initialization, whatever the order. A const object at namespace scope is local to its file
// unless it was declared extern before, so its declaration has to be visible here.
constinit const ParameterTable universalVariables = rows;
