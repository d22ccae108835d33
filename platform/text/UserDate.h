#pragma once

#include <chrono>
#include <string>

/// A date for people to read, short, as the user's settings want it. Nothing else may depend on them.
std::u16string FormatUserDate(std::chrono::year_month_day date);
