#include "positioner/parameters/ParameterTables.h"

namespace {

// A member number stands for the same role in every collection: 0 is the value, 36 the assigned device variable.

constexpr GroupMember actualPosition[] = {
    {0, 4, u"blank", u"digital_value_help"},
    {1, 5, u"units", u"digital_units_help"},
    {2, 11, u"classification", u"classification_help"},
    {3, 12, u"process_data_quality", u"process_data_quality_help"},
    {4, 13, u"limit_status", u"limit_status_help"},
    {5, 14, u"family_status", u"family_status_help"},
    {6, 6, u"usl", u"upper_sensor_limit_help"},
    {7, 7, u"lsl", u"lower_sensor_limit_help"},
    {8, 8, u"minimum_span", u"minimum_span_help"},
    {9, 9, u"damping_value", u"seconds_damping_value_help"},
    {10, 10, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 15, u"vAP_SIMULATED_Descr", u"vAP_SIMULATED_Help"},
};

constexpr GroupMember deviation[] = {
    {0, 16},
    {1, 17},
    {2, 18, u"classification", u"classification_help"},
    {3, 19, u"process_data_quality", u"process_data_quality_help"},
    {4, 20, u"limit_status", u"limit_status_help"},
    {5, 21, u"family_status", u"family_status_help"},
    {6, 23, u"usl", u"upper_sensor_limit_help"},
    {7, 24, u"lsl", u"lower_sensor_limit_help"},
    {8, 25, u"minimum_span", u"minimum_span_help"},
    {9, 26, u"damping_value", u"seconds_damping_value_help"},
    {10, 27, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 22, u"vDeviation_SIMULATED_Descr", u"vDeviation_SIMULATED_Help"},
};

constexpr GroupMember manipulatedVariable[] = {
    {0, 28},
    {1, 29},
    {2, 30, u"classification", u"classification_help"},
    {3, 31, u"process_data_quality", u"process_data_quality_help"},
    {4, 32, u"limit_status", u"limit_status_help"},
    {5, 33, u"family_status", u"family_status_help"},
    {6, 35, u"usl", u"upper_sensor_limit_help"},
    {7, 36, u"lsl", u"lower_sensor_limit_help"},
    {8, 37, u"minimum_span", u"minimum_span_help"},
    {9, 38, u"damping_value", u"seconds_damping_value_help"},
    {10, 39, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 34, u"vMV_SIMULATED_Descr", u"vMV_SIMULATED_Help"},
};

constexpr GroupMember iValue[] = {
    {0, 40, u"vIV_DIGITAL_VALUE_Descr", u"vIV_DIGITAL_VALUE_Help"},
    {1, 41},
    {2, 45, u"classification", u"classification_help"},
    {3, 46, u"process_data_quality", u"process_data_quality_help"},
    {4, 47, u"limit_status", u"limit_status_help"},
    {5, 48, u"family_status", u"family_status_help"},
    {6, 50, u"usl", u"upper_sensor_limit_help"},
    {7, 51, u"lsl", u"lower_sensor_limit_help"},
    {8, 52, u"minimum_span", u"minimum_span_help"},
    {9, 53, u"damping_value", u"seconds_damping_value_help"},
    {10, 54, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 49, u"vIV_SIMULATED_Descr", u"vIV_SIMULATED_Help"},
    {12, 43, u"vIV_UPPER_I_LIMIT_Descr", u"vIV_UPPER_I_LIMIT_Help"},
    {13, 42, u"vIV_LOWER_I_LIMIT_Descr", u"vIV_LOWER_I_LIMIT_Help"},
    {14, 44},
};

constexpr GroupMember targetPosition[] = {
    {0, 55},
    {1, 56},
    {2, 57, u"classification", u"classification_help"},
    {3, 58, u"process_data_quality", u"process_data_quality_help"},
    {4, 59, u"limit_status", u"limit_status_help"},
    {5, 60, u"family_status", u"family_status_help"},
    {6, 62, u"usl", u"upper_sensor_limit_help"},
    {7, 63, u"lsl", u"lower_sensor_limit_help"},
    {8, 64, u"minimum_span", u"minimum_span_help"},
    {9, 65, u"damping_value", u"seconds_damping_value_help"},
    {10, 66, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 61},
};

constexpr GroupMember temperature[] = {
    {0, 67},
    {1, 68},
    {2, 69, u"classification", u"classification_help"},
    {3, 70, u"process_data_quality", u"process_data_quality_help"},
    {4, 71, u"limit_status", u"limit_status_help"},
    {5, 72, u"family_status", u"family_status_help"},
    {6, 74, u"usl", u"upper_sensor_limit_help"},
    {7, 75, u"lsl", u"lower_sensor_limit_help"},
    {8, 76, u"minimum_span", u"minimum_span_help"},
    {9, 77, u"damping_value", u"seconds_damping_value_help"},
    {10, 78, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 73, u"vTEMP_SIMULATED_Descr", u"vTEMP_SIMULATED_Help"},
};

constexpr GroupMember setpoint[] = {
    {0, 79},
    {1, 80},
    {2, 81, u"classification", u"classification_help"},
    {3, 82, u"process_data_quality", u"process_data_quality_help"},
    {4, 83, u"limit_status", u"limit_status_help"},
    {5, 84, u"family_status", u"family_status_help"},
    {6, 86, u"usl", u"upper_sensor_limit_help"},
    {7, 87, u"lsl", u"lower_sensor_limit_help"},
    {8, 88, u"minimum_span", u"minimum_span_help"},
    {9, 89, u"damping_value", u"seconds_damping_value_help"},
    {10, 90, u"sensor_serial_number", u"sensor_serial_number_help"},
    {11, 85, u"vSP_SIMULATED_Descr", u"vSP_SIMULATED_Help"},
};

constexpr GroupMember histogramSet00[] = {
    {15, 175},
    {16, 176},
    {17, 177},
    {18, 178},
};

constexpr GroupMember histogramSet01[] = {
    {15, 179},
    {16, 180},
    {17, 181},
    {18, 182},
};

constexpr GroupMember histogramSet02[] = {
    {15, 183},
    {16, 184},
    {17, 201},
    {18, 202},
};

constexpr GroupMember histogramSet03[] = {
    {15, 185},
    {16, 186},
    {17, 187},
    {18, 188},
};

constexpr GroupMember histogramSet04[] = {
    {15, 189},
    {16, 190},
    {17, 191},
    {18, 192},
};

constexpr GroupMember histogramSet05[] = {
    {15, 193},
    {16, 194},
    {17, 195},
    {18, 196},
};

constexpr GroupMember histogramSet06[] = {
    {15, 197},
    {16, 198},
    {17, 199},
    {18, 200},
};

constexpr GroupMember partialStrokeTestRecord[] = {
    {19, 215},
    {20, 216},
    {21, 217},
    {22, 218},
};

constexpr GroupMember eventRecord[] = {
    {23, 402},
    {24, 403},
    {25, 404},
};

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
    {41007, u"cvHistogramDataSet00", histogramSet00},
    {41008, u"cvHistogramDataSet01", histogramSet01},
    {41009, u"cvHistogramDataSet02", histogramSet02},
    {41010, u"cvHistogramDataSet03", histogramSet03},
    {41011, u"cvHistogramDataSet04", histogramSet04},
    {41012, u"cvHistogramDataSet05", histogramSet05},
    {41013, u"cvHistogramDataSet06", histogramSet06},
    {41014, u"cvPstLogDataPack", partialStrokeTestRecord},
    {41015, u"cLogDataPack", eventRecord},
    {41016, u"analog_io", analogChannel},
    {41017, u"scaling", scaling},
    {41018, u"primary_variable", primaryVariable},
    {41019, u"secondary_variable", secondaryVariable},
    {41020, u"tertiary_variable", tertiaryVariable},
    {41021, u"quaternary_variable", quaternaryVariable},
};

} // namespace

constinit const std::span<const GroupDefinition> collections = rows;
