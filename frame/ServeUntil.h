#pragma once

#include <chrono>
#include <functional>

/// Whatever takes longer than this never comes. It is long, so that a busy machine doesn't end a wait.
constexpr std::chrono::minutes LongestWait(5);

/// Serves the calls of other threads until the condition holds. Returns false when it doesn't within `LongestWait`. The
/// machine's own clock counts, as the one that the program uses may run fast or be moved.
bool ServeUntil(const std::function<bool()>& condition);
