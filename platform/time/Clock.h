#pragma once

#include <chrono>

/// The time that everything in the system goes by.
std::chrono::system_clock::time_point CurrentTime();

/// Puts another clock in its place, for tests; null brings the system's clock back.
void SetClock(std::chrono::system_clock::time_point (*clock)());
