#pragma once

#include "platform/threads/Clock.h"
#include "platform/threads/Waitable.h"

#include <initializer_list>
#include <optional>

// Every wait in the system goes through these functions. They serve the calls of other threads to objects of the
// waiting thread, and keep its windows alive. Keys and clicks meanwhile are discarded on purpose. Hold no lock that
// such a call may need.

/// Waits for any of the objects. Returns the position of the one whose signal was taken, or nothing when the time was
/// up.
std::optional<std::size_t> WaitWithMessagePump(std::initializer_list<Threading::Waitable*> objects,
                                               std::chrono::milliseconds timeout = Forever);

/// Waits until all objects are signalled at the same moment. Returns whether that happened in time. Only then are their
/// signals taken.
bool WaitForAllPumping(std::initializer_list<Threading::Waitable*> objects,
                       std::chrono::milliseconds timeout = Forever);

/// Returns whether the signal came in time.
bool WaitForHandlePumping(Threading::Waitable& object, std::chrono::milliseconds timeout = Forever);

/// Serves the calls that have arrived, and returns.
void PumpMessagesSkippingInput();
