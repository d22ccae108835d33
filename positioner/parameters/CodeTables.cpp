#include "positioner/parameters/EngineeringUnits.h"
#include "positioner/parameters/EnumerationValues.h"
#include "positioner/parameters/Manufacturers.h"
#include "positioner/parameters/Materials.h"
#include "positioner/parameters/ParameterTables.h"

namespace {

using enum EValueType;
using enum ParameterHandling;

constexpr CPossibleEnumValue transferFunctions[] = {
    {0, u"linear", u"linear_help"},
    {1, u"square_root", u"square_root_help"},
    {2, u"square_root_to_the_third_power_sup", u"square_root_third_power_help"},
    {3, u"square_root_to_the_fifth_power_sup", u"square_root_fifth_power_help"},
    {4, u"special_curve", u"special_curve_help"},
    {5, u"square", u"square_help"},
    {230, u"discrete_switch", u"discrete_switch_help"},
    {231, u"square_root_plus_special_curve", u"square_root_plus_special_curve_help"},
    {232, u"square_root_to_the_third_power_plus_special_curve", u"square_root_third_power_plus_special_curve_help"},
    {233, u"square_root_to_the_fifth_power_plus_special_curve", u"square_root_fifth_power_plus_special_curve_help"},
    {250, u"not_used"},
    {251, u"none"},
    {252, u"unknown"},
    {253, u"special"},
};

constexpr CPossibleEnumValue alarmSelections[] = {
    {0, u"high", u"high_help"},
    {1, u"low", u"low_help"},
    {239, u"hold_last_output_value", u"hold_last_output_value_help"},
    {250, u"not_used"},
    {251, u"none"},
    {252, u"unknown"},
    {253, u"special"},
};

constexpr CPossibleEnumValue writeProtection[] = {
    {0, u"no", u"not_write_protected"},
    {1, u"yes", u"write_protected"},
    {250, u"not_used"},
    {251, u"none"},
    {252, u"unknown"},
    {253, u"special"},
};

constexpr CPossibleEnumValue physicalSignaling[] = {
    {0, u"bell_202_current"},
    {1, u"bell_202_voltage"},
    {2, u"rs_485"},
    {3, u"rs_232", u"rs_232_help"},
    {4, u"*_4_EnumDescr", u"*_4_EnumHelp"},
    {6, u"special"},
};

constexpr CPossibleEnumValue deviceFlags[] = {
    {1, u"Multisens_Dev", u"multi_sensor_fld_dev"},
    {2, u"EEPROM_Ctrl"},
    {4, u"protocol_bridge_device"},
    {8, u"*_8_EnumDescr"},
    {64, u"psk_capable_device"},
    {128, u"psk_loop_current_disabled"},
};

constexpr CPossibleEnumValue operatingModes[] = {
    {0, u"reserved"},
    {250, u"reserved"},
    {251, u"reserved"},
    {252, u"reserved"},
    {253, u"reserved"},
};

constexpr CPossibleEnumValue extendedDeviceStatus[] = {
    {1, u"maintenance_required"},
    {2, u"device_variable_alert"},
    {4, u"*_4_EnumDescr"},
};

constexpr CPossibleEnumValue deviceVariableFamilies[] = {
    {4, u"temperature_family"},
    {5, u"pressure_family"},
    {6, u"actuator_family"},
    {7, u"simple_pid_family"},
    {8, u"ph_family"},
    {9, u"conductivity_family"},
    {10, u"totalizer_family"},
    {11, u"level_family"},
    {12, u"vortex_flow_family"},
    {13, u"mag_flow_family"},
    {14, u"coriolis_flow_family"},
    {250, u"not_used"},
};

constexpr CPossibleEnumValue deviceVariableClassifications[] = {
    {0, u"device_variable_not_classified"},
    {64, u"temperature_classification"},
    {65, u"pressure_classification"},
    {66, u"volumetric_flow_classification"},
    {67, u"velocity_classification"},
    {68, u"volume_classification"},
    {69, u"length_classification"},
    {70, u"time_classification"},
    {71, u"mass_classification"},
    {72, u"mass_flow_classification"},
    {73, u"mass_per_volume_classification"},
    {74, u"viscosity_classification"},
    {75, u"angular_velocity_classification"},
    {76, u"area_classification"},
    {77, u"energy_work_classification"},
    {78, u"force_classification"},
    {79, u"power_classification"},
    {80, u"frequency_classification"},
    {81, u"analytical_classification"},
    {82, u"capacitance_classification"},
    {83, u"emf_classification"},
    {84, u"current_classification"},
    {85, u"resistance_classification"},
    {86, u"angle_classification"},
    {87, u"conductance_classification"},
    {88, u"volume_per_volume_classification"},
    {89, u"volume_per_mass_classification"},
    {90, u"concentration_classification"},
    {91, u"valve_actuator_classification"},
    {92, u"level_classification"},
    {93, u"vortex_flow_classification"},
    {94, u"mag_flow_classification"},
    {95, u"coriolis_flow_classification"},
    {96, u"acceleration_classification"},
};

constexpr CPossibleEnumValue trimPoints[] = {
    {0, u"*_0_EnumDescr"},
    {1, u"lower_trim_point_supported"},
    {2, u"upper_trim_point_supported"},
    {3, u"lower_and_upper_trim_point_supported"},
};

constexpr CPossibleEnumValue captureModes[] = {
    {0, u"disabled_capture"},
    {1, u"enabled_capture_from_specified_field_device"},
    {2, u"enabled_capture_from_back_messages"},
};

constexpr CPossibleEnumValue physicalLayers[] = {
    {0, u"asynchronous_fsk"},
    {1, u"synchronous_psk"},
};

constexpr CPossibleEnumValue lockStatus[] = {
    {1, u"device_is_locked"},
    {2, u"lock_is_permanent"},
    {4, u"locked_by_primary_master"},
    {8, u"*_8_EnumDescr"},
    {16, u"*_16_EnumDescr"},
};

constexpr CPossibleEnumValue reservedBit[] = {
    {1, u"reserved"},
};

constexpr CPossibleEnumValue standardizedStatus3[] = {
    {1, u"*_1_EnumDescr", u"*_1_EnumHelp"},
    {4, u"*_4_EnumDescr"},
    {8, u"*_8_EnumDescr"},
};

constexpr ParameterDefinition rows[] = {
    // Items of commands
    {652, u"DummyByte", UInt8},
    {653, u"simulate_bit_index", UInt8, Write},

    // Code tables
    {654, u"units_code", Enum8, None, {.values = engineeringUnits, .label = u"", .help = u""}},
    {655, u"transfer_function_code", Enum8, None, {.values = transferFunctions, .label = u"", .help = u""}},
    {656, u"material_code", Enum8, None, {.values = materials, .label = u"", .help = u""}},
    {657, u"alarm_selection_code", Enum8, None, {.values = alarmSelections, .label = u"", .help = u""}},
    {658, u"write_protect_code", Enum8, None, {.values = writeProtection, .label = u"", .help = u""}},
    {659, u"company_identification_code", Enum16, None, {.values = manufacturers, .label = u"", .help = u""}},
    {660, u"physical_signaling_codes", Enum8, None, {.values = physicalSignaling, .label = u"", .help = u""}},
    {661, u"flag_assignment", Enum8, None, {.values = deviceFlags, .label = u"", .help = u""}},
    {662, u"operating_mode_code", Enum8, None, {.values = operatingModes, .label = u"", .help = u""}},
    {663, u"analog_output_numbers_code", Enum8, None,
     {.values = ChoicesWithHelp<0, 1, 2, 3, 4>, .label = u"", .help = u""}},
    {664, u"loop_current_mode_codes", Enum8, None, {.values = loopCurrentModes, .label = u"", .help = u""}},
    {665, u"extended_device_status_codes", Enum8, None, {.values = extendedDeviceStatus, .label = u"", .help = u""}},
    {666, u"lock_device_codes", Enum8, None, {.values = lockCodes, .label = u"", .help = u""}},
    {667, u"write_device_variable_codes", Enum8, None, {.values = simulation, .label = u"", .help = u""}},
    {668, u"device_variable_family_codes", Enum8, None, {.values = deviceVariableFamilies, .label = u"", .help = u""}},
    {669, u"device_variable_classification_codes", Enum8, None,
     {.values = deviceVariableClassifications, .label = u"", .help = u""}},
    {670, u"trim_point_codes", Enum8, None, {.values = trimPoints, .label = u"", .help = u""}},
    {671, u"capture_mode_codes", Enum8, None, {.values = captureModes, .label = u"", .help = u""}},
    {672, u"physical_layer_type_codes", Enum8, None, {.values = physicalLayers, .label = u"", .help = u""}},
    {673, u"lock_device_status_codes", Enum8, None, {.values = lockStatus, .label = u"", .help = u""}},
    {674, u"analog_channel_flags", Enum8, None, {.values = Choices<0, 1>, .label = u"", .help = u""}},
    {675, u"analog_channel_saturated_codes", Enum8, None, {.values = Choices<1, 2, 4, 8>, .label = u"", .help = u""}},
    {676, u"analog_channel_fixed_codes", Enum8, None, {.values = Choices<1, 2, 4, 8>, .label = u"", .help = u""}},
    {677, u"standardized_status_0_codes", Enum8, None,
     {.values = ChoicesWithHelp<1, 2, 4, 8, 16, 32, 64>, .label = u"", .help = u""}},
    {678, u"standardized_status_1_codes", Enum8, None, {.values = reservedBit, .label = u"", .help = u""}},
    {679, u"standardized_status_2_codes", Enum8, None, {.values = Choices<1, 2>, .label = u"", .help = u""}},
    {680, u"standardized_status_3_codes", Enum8, None, {.values = standardizedStatus3, .label = u"", .help = u""}},
    {681, u"device_variable_code_codes", Enum8, None,
     {.values = Choices<243, 244, 245, 246, 247, 248, 249>, .label = u"", .help = u""}},
    {682, u"time_set_codes", Enum8, None, {.values = Choices<0, 1>, .label = u"", .help = u""}},
    {683, u"real_time_clock_flag_codes", Enum8, None, {.values = ChoicesWithHelp<1, 2>, .label = u"", .help = u""}},
    {684, u"si_control_codes", Enum8, None, {.values = ChoicesWithHelp<0, 1>, .label = u"", .help = u""}},
    {685, u"device_profile_codes", Enum8, None,
     {.values = Choices<1, 2, 3, 4, 129, 130, 131, 132, 140, 141, 142, 144>, .label = u"", .help = u""}},
};

} // namespace

constinit const ParameterTable codeTables = rows;
