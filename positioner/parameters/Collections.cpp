#include "positioner/parameters/ParameterTables.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace {

// A member number stands for the same role in every collection: 0 is the value, 36 the assigned device variable.

/// The status parts and the limits of a device variable have consecutive ids.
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
    DeviceVariable({0, 4, u"blank", u"digital_value_help"}, {1, 5, u"units", u"digital_units_help"}, 11, 6,
                   {11, 15, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto deviation =
    DeviceVariable({0, 16}, {1, 17}, 18, 23, {11, 22, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto manipulatedVariable =
    DeviceVariable({0, 28}, {1, 29}, 30, 35, {11, 34, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto targetPosition = DeviceVariable({0, 55}, {1, 56}, 57, 62, {11, 61});
constexpr auto temperature =
    DeviceVariable({0, 67}, {1, 68}, 69, 74, {11, 73, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
constexpr auto setpoint =
    DeviceVariable({0, 79}, {1, 80}, 81, 86, {11, 85, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});

constexpr auto iValue = [] {
    constexpr GroupMember limits[] = {
        {12, 43, u"*_UPPER_I_LIMIT_Descr", u"*_UPPER_I_LIMIT_Help"},
        {13, 42, u"*_LOWER_I_LIMIT_Descr", u"*_LOWER_I_LIMIT_Help"},
        {14, 44},
    };
    const auto common = DeviceVariable({0, 40, u"*_DIGITAL_VALUE_Descr", u"*_DIGITAL_VALUE_Help"}, {1, 41}, 45, 50,
                                       {11, 49, u"*_SIMULATED_Descr", u"*_SIMULATED_Help"});
    std::array<GroupMember, 15> members{};
    std::ranges::copy(limits, std::ranges::copy(common, members.begin()).out);
    return members;
}();

/// Members without texts, with consecutive numbers.
template <std::int32_t FirstNumber, std::int32_t... Ids>
constexpr auto members = [] {
    std::int32_t number = FirstNumber;
    return std::array{GroupMember{number++, Ids}...};
}();

constexpr GroupMember analogChannel[] = {
    {26, 751, u"loop_current", u"analog_value_help"},
    {27, 752, u"alarm_type", u"alarm_code_help"},
    {28, 753, u"analog_channel_flags", u"analog_channel_flags_help"},
};

constexpr GroupMember scaling[] = {
    {29, 754, u"percent_of_range", u"percent_of_range_help"},
    {30, 755, u"transfer_function", u"transfer_function_help"},
    {31, 756, u"urv", u"upper_range_value_help"},
    {32, 757, u"lrv", u"lower_range_value_help"},
    {33, 46000, u"", u"", ValueOf(762)},
};

constexpr GroupMember primaryVariable[] = {
    {34, 41017},
    {35, 41016},
    {36, 46000, u"", u"", ValueOf(762)},
};

constexpr GroupMember secondaryVariable[] = {
    {36, 46000, u"", u"", ValueOf(763)},
};

constexpr GroupMember tertiaryVariable[] = {
    {36, 46000, u"", u"", ValueOf(764)},
};

constexpr GroupMember quaternaryVariable[] = {
    {36, 46000, u"", u"", ValueOf(765)},
};

constexpr GroupDefinition rows[] = {
    {41000, u"vAP", actualPosition},
    {41001, u"vDeviation", deviation},
    {41002, u"vMV", manipulatedVariable},
    {41003, u"vIV", iValue},
    {41004, u"vTP", targetPosition},
    {41005, u"vTEMP", temperature},
    {41006, u"vSP", setpoint},
    {41007, u"cvHistogramDataSet00", members<15, 175, 176, 177, 178>},
    {41008, u"cvHistogramDataSet01", members<15, 179, 180, 181, 182>},
    {41009, u"cvHistogramDataSet02", members<15, 183, 184, 201, 202>},
    {41010, u"cvHistogramDataSet03", members<15, 185, 186, 187, 188>},
    {41011, u"cvHistogramDataSet04", members<15, 189, 190, 191, 192>},
    {41012, u"cvHistogramDataSet05", members<15, 193, 194, 195, 196>},
    {41013, u"cvHistogramDataSet06", members<15, 197, 198, 199, 200>},
    {41014, u"cvPstLogDataPack", members<19, 215, 216, 217, 218>},
    {41015, u"cLogDataPack", members<23, 402, 403, 404>},
    {41016, u"analog_io", analogChannel},
    {41017, u"scaling", scaling},
    {41018, u"primary_variable", primaryVariable},
    {41019, u"secondary_variable", secondaryVariable},
    {41020, u"tertiary_variable", tertiaryVariable},
    {41021, u"quaternary_variable", quaternaryVariable},
};

} // namespace

constinit const std::span<const GroupDefinition> collections = rows;
