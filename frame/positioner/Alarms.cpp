/*
 * Flips an alarm's bit in the status and logs the change.
 */
#include "frame/positioner/Alarms.h"

#include "frame/positioner/DeviceLogs.h"
#include "positioner/ParameterIds.h"

void Alarms::Set(Alarm alarm, bool isRaised)
{
    const auto number = static_cast<std::uint8_t>(alarm);
    // Alarm 21 lands in byte 2, bit 5, so its mask is 0x20.
    const std::int32_t statusByte = ParameterIds::device_specific_status_0 + number / 8;
    const auto bit = static_cast<std::uint8_t>(1U << number % 8);
    const bool isEnabled = m_memory.GetNumber(ParameterIds::vDevAlarmEnab00 + number) != 0;
    // A disabled alarm can't be raised, but one that is already raised can still be cleared.
    if (m_status.HasBits(statusByte, bit) == isRaised || (isRaised && !isEnabled))
        return;
    m_status.SetBits(statusByte, bit, isRaised);
    m_logs.Log(isRaised ? DeviceLogs::AlarmOccurred : DeviceLogs::AlarmRemoved, number, m_memory);
}
