#pragma once

#include <chrono>
#include <string>

/// Writes a date for people to read, in the short form of the user's settings. No other text depends on these settings.
std::u16string FormatUserDate(std::chrono::year_month_day date);
