/*
 * Copies one measurement into the Value members of the device variables, in the units that a
 * master has chosen, and reads a simulated setpoint back. The variables are written through
 * Report, which skips one whose Simulation member is nonzero, so a value that a master has fixed
 * survives each update. The percent of range comes after them, because it is computed from the
 * value in the memory and not from the measurement.
 */
#include "frame/positioner/ProcessValues.h"

#include "positioner/ParameterIds.h"
#include "positioner/commands/HartItems.h"

#include <algorithm>
#include <cstdint>

namespace {

/// Numbers the device variables by their codes.
enum class Variable : std::int32_t
{
    // GetId passes the enumerator as the array index, so a new or moved entry would shift the ones
    // behind it to other variables.
    ActualPosition,
    Deviation,
    ManipulatedVariable,
    IValue,
    TargetPosition,
    Temperature,
    Setpoint,
};

enum class Unit : std::uint8_t
{
    Fahrenheit = 33,
    Milliampere = 39,
};

std::int32_t GetId(const DeviceMemory& memory, Variable variable, Member member)
{
    return memory.FindParameter({ParameterIds::deviceVariables, 0, {Step(variable), Step(member)}}).value();
}

bool HasUnit(const DeviceMemory& memory, Variable variable, Unit unit)
{
    return memory.GetNumber(GetId(memory, variable, Member::Units)) == static_cast<double>(unit);
}

bool IsSimulated(const DeviceMemory& memory, Variable variable)
{
    return memory.GetNumber(GetId(memory, variable, Member::Simulation)) != 0;
}

void Report(DeviceMemory& memory, Variable variable, double value)
{
    if (!IsSimulated(memory, variable))
        memory.SetNumber(GetId(memory, variable, Member::Value), value);
}

void ReportPercentOfRange(DeviceMemory& memory)
{
    using enum Member;
    const auto idOf = [&](auto... members) {
        return memory.FindParameter(Of(DynamicVariable::Primary, members...)).value();
    };
    const double lower = memory.GetNumber(idOf(Scaling, LowerRangeValue));
    const double span = memory.GetNumber(idOf(Scaling, UpperRangeValue)) - lower;
    const double value = memory.GetNumber(idOf(DeviceVariable, Value));
    // With a range of 4 to 20, a value of 12 gives 100 * 8 / 16 = 50. An empty range gives 0
    // instead of a division by zero.
    memory.SetNumber(idOf(Scaling, PercentOfRange), span == 0 ? 0 : 100 * (value - lower) / span);
}

} // namespace

void ReportProcessValues(DeviceMemory& memory, const Measurement& measurement, std::chrono::milliseconds time)
{
    const bool isSetpointCurrent = HasUnit(memory, Variable::Setpoint, Unit::Milliampere);
    // The measurement has the setpoint in mA, so only the percent unit needs a conversion: 12 mA
    // becomes 50.
    Report(memory, Variable::Setpoint, isSetpointCurrent ? measurement.current : ToPercent(measurement.current));
    Report(memory, Variable::TargetPosition, measurement.target);
    Report(memory, Variable::ActualPosition, measurement.position);
    Report(memory, Variable::Deviation, measurement.GetDeviation());
    Report(memory, Variable::ManipulatedVariable, 48 + 2 * measurement.GetDeviation());
    Report(memory, Variable::IValue, measurement.GetIValue());

    const bool isFahrenheit = HasUnit(memory, Variable::Temperature, Unit::Fahrenheit);
    // The measurement is in Celsius: 25 becomes 32 + 45 = 77 Fahrenheit.
    Report(memory, Variable::Temperature, isFahrenheit ? 32 + measurement.celsius * 9 / 5 : measurement.celsius);

    ReportPercentOfRange(memory);

    // Time stamps count units of 1/32 ms from midnight.
    memory.SetNumber(ParameterIds::time_stamp, static_cast<double>(32 * (time % std::chrono::days(1)).count()));
}

std::optional<double> GetSimulatedSetpoint(const DeviceMemory& memory)
{
    if (!IsSimulated(memory, Variable::Setpoint))
        return std::nullopt;
    const double setpoint = memory.GetNumber(GetId(memory, Variable::Setpoint, Member::Value));
    // The master has written the value in the unit of the variable, so 8 mA has to come back as 25
    // percent.
    return HasUnit(memory, Variable::Setpoint, Unit::Milliampere) ? ToPercent(setpoint) : setpoint;
}

bool IsAnyValueSimulated(const DeviceMemory& memory)
{
    using enum Variable;
    constexpr Variable all[] = {ActualPosition, Deviation, ManipulatedVariable, IValue, TargetPosition,
                                Temperature,    Setpoint};
    return std::ranges::any_of(all, [&](Variable variable) { return IsSimulated(memory, variable); });
}
