#pragma once

#include <chrono>
#include <string>

/// A date for people to read, in the short form of the user's settings. No other text depends on these.
std::u16string FormatUserDate(std::chrono::year_month_day date);
