/*
 * Derives the readings of a valve from the clock and writes them to the device's memory. Each
 * Update goes from the loop current to the setpoint, then to a position that lags behind it, and
 * last to the values that depend on both. The order matters, because later steps read back what
 * earlier ones stored. That is how a fixed current or a simulated setpoint also moves the valve.
 */
#include "frame/positioner/ValveModel.h"

#include "platform/threads/Clock.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/HartItems.h"

#include <cmath>
#include <cstdint>
#include <numbers>

namespace {

using Seconds = std::chrono::duration<double>;

/// The device variables by their codes.
enum class Variable : std::int32_t
{
    // The order must stay, as GetId uses these numbers as indexes into the device variables.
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

// Leaves a simulated variable at the value it has in the memory. The model's own position keeps
// moving meanwhile.
void Report(DeviceMemory& memory, Variable variable, double value)
{
    if (memory.GetNumber(GetId(memory, variable, Member::Simulation)) == 0)
        memory.SetNumber(GetId(memory, variable, Member::Value), value);
}

double Swing(double amplitude, Seconds time, Seconds period)
{
    return amplitude * std::sin(2 * std::numbers::pi * (time / period));
}

// Maps 4 to 20 mA to 0 to 100 percent, so 12 mA give 50.
double ToPercent(double current)
{
    return (current - 4) / 16 * 100;
}

/// The setpoint in percent, wherever it comes from.
double ReadSetpoint(const DeviceMemory& memory)
{
    const double setpoint = memory.GetNumber(GetId(memory, Variable::Setpoint, Member::Value));
    return HasUnit(memory, Variable::Setpoint, Unit::Milliampere) ? ToPercent(setpoint) : setpoint;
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
    // An empty range gives 0 instead of a division by zero. With a range of 20 to 80, a value of
    // 35 gives 25 percent.
    memory.SetNumber(idOf(Scaling, PercentOfRange), span == 0 ? 0 : 100 * (value - lower) / span);
}

void CountOperatingTime(DeviceMemory& memory, std::chrono::seconds elapsed)
{
    constexpr IndexStep operatingTime = 5;
    const auto id = memory.FindParameter({ParameterIds::avDevDiagCnt, 0, {operatingTime}}).value();
    memory.SetNumber(id, memory.GetNumber(id) + static_cast<double>(elapsed.count()));
}

} // namespace

ValveModel::ValveModel() : m_start(GetClock().Now()), m_lastUpdate(m_start) {}

void ValveModel::Update(DeviceMemory& memory, bool isCurrentFixed)
{
    const auto now = GetClock().Now();
    const Seconds elapsed = now - m_lastUpdate;
    const Seconds time = now - m_start;
    // Both times are rounded down before the subtraction, so that short updates don't lose their
    // fractions. From 0.6 s to 1.2 s, this counts one second, although only 0.6 s have passed.
    CountOperatingTime(memory, std::chrono::floor<std::chrono::seconds>(now) -
                                   std::chrono::floor<std::chrono::seconds>(m_lastUpdate));
    m_lastUpdate = now;

    // The current swings between 11.2 and 12.8 mA, which moves the setpoint between 45 and 55
    // percent. A fixed current stays as the memory has it.
    if (!isCurrentFixed)
        memory.SetNumber(ParameterIds::loopCurrent, 12 + Swing(0.8, time, std::chrono::minutes(1)));
    const double current = memory.GetNumber(ParameterIds::loopCurrent);
    const bool isSetpointCurrent = HasUnit(memory, Variable::Setpoint, Unit::Milliampere);
    Report(memory, Variable::Setpoint, isSetpointCurrent ? current : ToPercent(current));

    constexpr Seconds lag(1.5);
    const double target = ReadSetpoint(memory);
    // The rest of the way shrinks exponentially, so for a constant target the result doesn't
    // depend on how often Update runs. From 50 towards 60, the position is at about 56.3 after 1.5
    // s.
    m_position += (target - m_position) * (1 - std::exp(-elapsed / lag));
    const double deviation = target - m_position;

    Report(memory, Variable::TargetPosition, target);
    Report(memory, Variable::ActualPosition, m_position);
    Report(memory, Variable::Deviation, deviation);
    Report(memory, Variable::ManipulatedVariable, 48 + 2 * deviation);
    Report(memory, Variable::IValue, 3.25 + deviation / 10);

    const double celsius = 24 + Swing(1.5, time, std::chrono::minutes(20));
    const bool isFahrenheit = HasUnit(memory, Variable::Temperature, Unit::Fahrenheit);
    // The value must match the unit that the memory holds: 24 degrees Celsius are reported as 75.2
    // in Fahrenheit.
    Report(memory, Variable::Temperature, isFahrenheit ? 32 + celsius * 9 / 5 : celsius);

    // This has to follow the reports above, as it reads the primary variable's new value from the
    // memory.
    ReportPercentOfRange(memory);

    // Time stamps count 1/32 ms from midnight.
    memory.SetNumber(ParameterIds::time_stamp, static_cast<double>(32 * (now % std::chrono::days(1)).count()));
}
