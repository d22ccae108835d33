#pragma once

#include <chrono>
#include <ctime>
#include <string>
#include <string_view>

/// The format's numbers go from the year to the millisecond; it may use fewer. The time is the user's unless another
/// calendar is given.
std::u16string FormatTime(std::chrono::system_clock::time_point time, std::u16string_view format,
                          std::tm* (*toCalendar)(const std::time_t*, std::tm*) = localtime_r);
