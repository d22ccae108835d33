#include "frame/positioner/StartValues.h"

#include "positioner/ParameterIds.h"

#include <string_view>
#include <vector>

namespace {

struct StartValues
{
    std::u16string_view first;
    /// These are the values of this parameter and the following ones, as a user sees them.
    std::vector<double> values;
};

std::vector<double> Repeat(std::size_t count, double value)
{
    return std::vector<double>(count, value);
}

const StartValues startValues[] = {
    // Identity
    {u"request_preambles", {5}},
    {u"transmitter_revision", {1}},
    {u"software_revision", {12}},
    {u"hardware_revision", {3}},
    {u"device_flags", {0x02}},
    {u"device_id", {1'204'518}},
    {u"response_preambles", {5}},
    {u"max_num_device_variables", {7}},
    {u"config_change_counter", {18}},
    {u"final_assembly_number", {40'217}},
    {u"loop_current_mode", {1}},

    // Process values: quality and limits. The values themselves come from the valve.
    {u"vApPDQ", {3}},
    {u"vDeviationPDQ", {3}},
    {u"vMvPDQ", {3}},
    {u"vIvPDQ", {3}},
    {u"vTpPDQ", {3}},
    {u"vTempPDQ", {3}},
    {u"vSpPDQ", {3}},
    {u"vApUSL", {100, 0, 10, 0.5, 204'518}},
    {u"vDeviationUSL", {100, -100}},
    {u"vMvUSL", {100, 0}},
    {u"vIvMin", {-50, 50, 2}},
    {u"vIvUSL", {100, -100}},
    {u"vTpUSL", {110, 0}},
    {u"vTempUSL", {85, -40, 10}},
    {u"vSpUSL", {110, 0}},

    // Loop, range, and which variables are the dynamic ones: position, setpoint, deviation and temperature
    {u"loop_alarm_code", {251}},
    {u"upperRange_value", {100, 0}},
    {u"primary_variable_code", {0, 6, 1, 5}},

    // Calibration: device variants and results; position sensor, loop current, output, and input range
    {u"vDevInfoParm00", {50, 2, 1.85, 1.62}},
    {u"vDevCalibParm00", {812, 3'280, 680, 3'390, 655, 3'276, 4, 20}},

    // Control, valve, and linear characteristics
    {u"vDevCtrlParm00", {0.5, 4.5, 4, 6, 6.5, 1.2, 1.4, 2, 2, 1, 1, 1, 1, 0, 0, 0}},
    {u"vDevValveParm00", {0, 100, 1, 99}},
    {u"vDevValveParm08", {0, 25, 50, 75, 100}},
    {u"vDevValveParm0D", {0, 5, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65, 70, 75, 80, 85, 90, 95, 100}},

    // Diagnostics: limits, their alarms, and counters
    {u"vDevDiagParm00", {0.5, 0.5, 80, -40, 105, -5, 5, 10, 5, 5}},
    {u"vDevDiagParm10", {1'000'000, 250'000, 500'000, 50'000, 50'000}},
    {u"vDevAlarmEnab00", Repeat(25, 1)},
    {u"vDevAlarmEnab1C", Repeat(14, 1)},
    {u"vDevDiagParm18", {48'210, 12'640, 20'931, 37, 41, 8'765}},
    {u"vDevDiagParm20", {310, 95, 480, 2'750, 9'840, 12'460, 4'125, 870, 260, 145}},
    {u"vDevDiagParm2A", {0, 0, 0, 42'000, 618'000, 3'960'000, 9'150'000, 4'380'000, 720'000, 36'000, 0, 0, 0}},

    // Partial stroke test: settings, records, and the travel of a run
    {u"vDevDiagParm3C", {30, 2, 100, 90, 5, 60, 2, 2}},
    {u"vDevDiagParm44", {3, 30'931'200}},
    {u"vDevDiagParm4B", {100, 90, 5, 60, 2, 2}},

    // Settings of recorded tests: setpoint and position, each tenth of a second
    {u"lvTestModeCtrlVarCode", {6}},
    {u"lvStepVariableCode_0", {4, 0, 250, 250}},
    {u"lvTestModeRampUp", {10, 10, 100, 600}},

    {u"vInfoLogCnt", {0, 5}},

    // Each line has the categories for the bits of a status byte: 1 maintenance required, 4 failure,
    // 5 out of specification, 6 function check
    {u"statusmap_variable_000", {5, 5, 5, 6, 0, 0, 0, 4}},
    {u"statusmap_variable_008", {6, 6, 6, 6, 4, 4, 4, 1}},
    {u"statusmap_variable_016", {1, 1, 1, 5, 5, 5, 5, 5}},
    {u"statusmap_variable_024", {1, 1, 4, 4, 4, 5, 5, 0}},
    {u"statusmap_variable_032", {0, 0, 0, 0, 4, 4, 1, 1}},
    {u"statusmap_variable_040", {4, 1, 1, 1, 5, 5, 0, 0}},
    {u"statusmap_variable_048", {1, 1, 0, 0, 0, 0, 0, 0}},
    {u"statusmap_variable_056", Repeat(32, 0)},
};

DeviceMemory CreateStartValues()
{
    DeviceMemory memory;
    for (const StartValues& entry : startValues) {
        std::int32_t id = DeviceMemory::GetId(entry.first);
        for (const double value : entry.values)
            memory.SetValue(id++, value);
    }
    memory.SetText(ParameterIds::tag, "FV-1203");
    memory.SetText(ParameterIds::longTag, "PLANT 1 / UNIT 12 / FV-1203");
    memory.SetText(ParameterIds::descriptor, "FEED WATER VALVE");
    memory.SetText(ParameterIds::message, "LAST SERVICE IN MAY");
    constexpr std::uint8_t date[] = {14, 5, 123}; // 14 May 2023
    memory.SetBytes(ParameterIds::date, date);
    return memory;
}

} // namespace

const DeviceMemory& GetStartValues()
{
    static const DeviceMemory memory = CreateStartValues();
    return memory;
}
