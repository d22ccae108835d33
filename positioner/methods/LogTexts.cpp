#include "positioner/methods/LogTexts.h"

#include "platform/text/Format.h"

#include <algorithm>
#include <span>

namespace {

struct Entry
{
    std::uint8_t code;
    std::u16string_view text;
};

constexpr Entry alarms[] = {
    {4, u"Position Sensor Hi Limit"},
    {5, u"Position Sensor Lo Limit"},
    {6, u"Critical NVM defect"},
    {7, u"Non-Critical NVM defect"},
    {8, u"Cycle Count exceeds the Limit"},
    {9, u"Accumulated Travel exceeds the Limit"},
    {10, u"Operating Count exceeds the Limit"},
    {11, u"Temperature exceeds the high limit"},
    {12, u"Temperature exceeds the low limit"},
    {13, u"Travel exceeds the high limit"},
    {14, u"Travel exceeds the low limit"},
    {15, u"Deviation Time out"},
    {16, u"PST Fail"},
    {17, u"Temperature Sensor Defect"},
    {18, u"Position Sensor Defect"},
    {19, u"Abnormal Drive Signal"},
    {20, u"Abnormal Drive current"},
    {21, u"I value exceeds the high limit"},
    {22, u"I value exceeds the low limit"},
    {23, u"Travel exceeds the cutoff hi limit"},
    {24, u"Travel exceeds the cutoff lo limit"},
    {28, u"Device not calirated"},
    {29, u"Auto Calibration is failed"},
    {30, u"Zero Point Drift"},
    {31, u"End Point Drift"},
    {32, u"Stack Overflow"},
    {33, u"Communication Error count exceeds the limit"},
    {34, u"Full Close count exceeds the limit"},
    {35, u"Full Open count exceeds the limit"},
    {36, u"Loop Current exceeds the high limit"},
    {37, u"Loop Current exceeds the low limit"},
    {38, u"Digital Input Status"},
    {39, u"Digital Output Status"},
    {40, u"Diagnosis Failed"},
    {41, u"Adaptive Control is failed"},
};

/// A graph test has the code with which it was started.
constexpr Entry functions[] = {
    {0, u"Local Operation"},
    {1, u"Auto Calibration"},
    {2, u"PST"},
    {3, u"Diagnosis : Stroke Time"},
    {7, u"Diagnosis : Normal Step"},
    {11, u"Diagnosis : Large Step at 0%"},
    {15, u"Diagnosis : Large Step at 10%"},
    {19, u"Diagnosis : Small Step at 25%"},
    {23, u"Diagnosis : Small step at 50%"},
    {27, u"Diagnosis : Small step at 75%"},
    {31, u"Diagnosis : PST Base Line"},
    {35, u"Diagnosis : Trace Test"},
};

std::u16string_view Find(std::span<const Entry> entries, unsigned code)
{
    const auto found = std::ranges::find(entries, code, &Entry::code);
    return found == entries.end() ? u"Undefined" : found->text;
}

bool HasBegun(std::uint16_t information)
{
    return (information & 0x700) == 0x100;
}

} // namespace

std::u16string GetAlarmLogText(std::uint16_t information, std::uint16_t event)
{
    return Format(u"Event [%s] %s.", Find(alarms, event & 0xFF), HasBegun(information) ? u"occurred" : u"removed");
}

std::u16string GetEventLogText(std::uint16_t information, std::uint16_t event)
{
    constexpr std::u16string_view outcomes[] = {u"completed", u"failed", u"aborted"};
    const std::u16string_view function = Find(functions, event >> 8);
    if (HasBegun(information))
        return Format(u"Function [%s] started.", function);
    const unsigned outcome = event & 0xFF;
    if (outcome == 0 || outcome > std::size(outcomes))
        return u"Undefined.";
    return Format(u"Function [%s] %s.", function, outcomes[outcome - 1]);
}
