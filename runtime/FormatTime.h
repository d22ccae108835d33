#pragma once

#include <chrono>
#include <ctime>
#include <string>
#include <string_view>

/// Fills in the numbers of the format, from the year to the millisecond. The format may use only the first ones. The
/// time is local unless another calendar is given.
std::u16string FormatTime(std::chrono::system_clock::time_point time, std::u16string_view format,
                          std::tm* (*toCalendar)(const std::time_t*, std::tm*) = localtime_r);
