/*
 * Splits a time into calendar fields and milliseconds and puts them into a format.
 */
#include "runtime/FormatTime.h"

#include "platform/text/Format.h"

#include <cstdint>

std::u16string FormatTime(std::chrono::system_clock::time_point time, std::u16string_view format,
                          std::tm* (*toCalendar)(const std::time_t*, std::tm*))
{
    // Rounding down keeps the milliseconds positive before 1970: -0.3 s becomes second -1 and 700
    // ms.
    const auto seconds = std::chrono::floor<std::chrono::seconds>(time);
    const std::int64_t milliseconds = std::chrono::floor<std::chrono::milliseconds>(time - seconds).count();
    const std::time_t clock = std::chrono::system_clock::to_time_t(seconds);
    std::tm date{};
    toCalendar(&clock, &date);
    // `tm_year` counts from 1900 and `tm_mon` from 0.
    return Format(format, date.tm_year + 1900, date.tm_mon + 1, date.tm_mday, date.tm_hour, date.tm_min, date.tm_sec,
                  milliseconds);
}
