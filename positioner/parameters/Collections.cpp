#include "positioner/ParameterIds.h"
#include "positioner/parameters/ParameterTables.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

using namespace ParameterIds;
// A member number means the same in every collection. For example, 0 is the value, and 36 is the assigned device
// variable.

/// Lists the members of a device variable. Its status parts have consecutive ids, and so have its limits.
constexpr std::array<GroupMember, 12> DeviceVariable(GroupMember value, GroupMember unit, std::int32_t firstStatus,
                                                     std::int32_t firstLimit, GroupMember simulation)
{
    return {{
        value,
        unit,
        {2, firstStatus, u"classification", u"classification_help"},
        {3, firstStatus + 1, u"process_data_quality", u"process_data_quality_help"},
        {4, firstStatus + 2, u"limit_status", u"limit_status_help"},
        {5, firstStatus + 3, u"family_status", u"family_status_help"},
        {6, firstLimit, u"usl", u"upper_sensor_limit_help"},
        {7, firstLimit + 1, u"lsl", u"lower_sensor_limit_help"},
        {8, firstLimit + 2, u"minimum_span", u"minimum_span_help"},
        {9, firstLimit + 3, u"damping_value", u"seconds_damping_value_help"},
        {10, firstLimit + 4, u"sensor_serial_number", u"sensor_serial_number_help"},
        simulation,
    }};
}

constexpr auto actualPosition =
    DeviceVariable({0, vApValue, u"blank", u"digital_value_help"}, {1, vApUnits, u"units", u"digital_units_help"},
                   vApClassification, vApUSL, {11, vApSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto deviation =
    DeviceVariable({0, vDeviationValue}, {1, vDeviationUnit}, vDeviationClassification, vDeviationUSL,
                   {11, vDeviationSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto manipulatedVariable = DeviceVariable({0, vMv}, {1, vMvUnit}, vMvClassification, vMvUSL,
                                                    {11, vMvSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto targetPosition = DeviceVariable({0, vTp}, {1, vTpUnit}, vTpClassification, vTpUSL, {11, vTpSimulated});
constexpr auto temperature = DeviceVariable({0, vTemp}, {1, vTempUnit}, vTempClassification, vTempUSL,
                                            {11, vTempSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto setpoint = DeviceVariable({0, vSp}, {1, vSpUnit}, vSpClassification, vSpUSL,
                                         {11, vSpSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});

constexpr auto iValue = [] {
    constexpr GroupMember limits[] = {
        {12, vIvMax, u"*_UPPER_I_LIMIT_Descr", u"*_UPPER_I_LIMIT_Help"},
        {13, vIvMin, u"*_LOWER_I_LIMIT_Descr", u"*_LOWER_I_LIMIT_Help"},
        {14, vIvLatency},
    };
    const auto common =
        DeviceVariable({0, vIv, u"*_DIGITAL_VALUE_Descr", u"*_DIGITAL_VALUE_Help"}, {1, vIvUnit}, vIvClassification,
                       vIvUSL, {11, vIvSimulated, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
    std::array<GroupMember, 15> members{};
    std::ranges::copy(limits, std::ranges::copy(common, members.begin()).out);
    return members;
}();

/// Lists members that have consecutive numbers and no texts.
template <std::int32_t FirstNumber, std::int32_t... Ids>
constexpr auto members = [] {
    std::int32_t number = FirstNumber;
    return std::array{GroupMember{number++, Ids}...};
}();

constexpr GroupMember analogChannel[] = {
    {26, loopCurrent, u"loop_current", u"analog_value_help"},
    {27, loop_alarm_code, u"alarm_type", u"alarm_code_help"},
    {28, loop_flags, u"analog_channel_flags", u"analog_channel_flags_help"},
};

constexpr GroupMember scaling[] = {
    {29, percentRange, u"percent_of_range", u"percent_of_range_help"},
    {30, transfer_function, u"transfer_function", u"transfer_function_help"},
    {31, upperRange_value, u"urv", u"upper_range_value_help"},
    {32, lowerRange_value, u"lrv", u"lower_range_value_help"},
    {33, deviceVariables, u"", u"", ValueOf(primary_variable_code)},
};

constexpr GroupMember primaryVariable[] = {
    {34, CollectionIds::scaling},
    {35, CollectionIds::analog_io},
    {36, deviceVariables, u"", u"", ValueOf(primary_variable_code)},
};

constexpr GroupMember secondaryVariable[] = {
    {36, deviceVariables, u"", u"", ValueOf(secondary_variable_code)},
};

constexpr GroupMember tertiaryVariable[] = {
    {36, deviceVariables, u"", u"", ValueOf(tertiary_variable_code)},
};

constexpr GroupMember quaternaryVariable[] = {
    {36, deviceVariables, u"", u"", ValueOf(quaternary_variable_code)},
};

constexpr GroupDefinition rows[] = {
    {41000, u"vAP", actualPosition},
    {41001, u"vDeviation", deviation},
    {41002, u"vMV", manipulatedVariable},
    {41003, u"vIV", iValue},
    {41004, u"vTP", targetPosition},
    {41005, u"vTEMP", temperature},
    {41006, u"vSP", setpoint},
    {41007, u"cvHistogramDataSet00", members<15, vDevDiagParm20, vDevDiagParm21, vDevDiagParm22, vDevDiagParm23>},
    {41008, u"cvHistogramDataSet01", members<15, vDevDiagParm24, vDevDiagParm25, vDevDiagParm26, vDevDiagParm27>},
    {41009, u"cvHistogramDataSet02", members<15, vDevDiagParm28, vDevDiagParm29, vDevDiagParm3A, vDevDiagParm3B>},
    {41010, u"cvHistogramDataSet03", members<15, vDevDiagParm2A, vDevDiagParm2B, vDevDiagParm2C, vDevDiagParm2D>},
    {41011, u"cvHistogramDataSet04", members<15, vDevDiagParm2E, vDevDiagParm2F, vDevDiagParm30, vDevDiagParm31>},
    {41012, u"cvHistogramDataSet05", members<15, vDevDiagParm32, vDevDiagParm33, vDevDiagParm34, vDevDiagParm35>},
    {41013, u"cvHistogramDataSet06", members<15, vDevDiagParm36, vDevDiagParm37, vDevDiagParm38, vDevDiagParm39>},
    {41014, u"cvPstLogDataPack", members<19, lvcPstTimeTicks, lvcPstResponseTime, lvcPstDeadTime, lvcPstResultCode>},
    {41015, u"cLogDataPack", members<23, lvCapturedTime, lvLogInfoData, lvLogEvtData>},
    {41016, u"analog_io", analogChannel},
    {41017, u"scaling", scaling},
    {41018, u"primary_variable", primaryVariable},
    {41019, u"secondary_variable", secondaryVariable},
    {41020, u"tertiary_variable", tertiaryVariable},
    {41021, u"quaternary_variable", quaternaryVariable},
};

} // namespace

constinit const std::span<const GroupDefinition> collections = rows;
