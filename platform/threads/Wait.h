#pragma once

#include "platform/threads/Clock.h"
#include "platform/threads/Waitable.h"

#include <initializer_list>
#include <optional>

// Every wait in the system goes through these functions. They serve the calls that other threads make to objects of
// the waiting thread, and keep its windows alive; what the user types or clicks meanwhile is lost on purpose.
// Hold no lock that such a call may need.

/// Returns the position of the first object whose signal was taken, or nothing when the time was up.
std::optional<std::size_t> WaitWithMessagePump(std::initializer_list<Threading::Waitable*> objects,
                                               std::chrono::milliseconds timeout = Forever);

/// Returns whether all were signalled at the same moment, in time. Only then their signals are taken.
bool WaitForAllPumping(std::initializer_list<Threading::Waitable*> objects,
                       std::chrono::milliseconds timeout = Forever);

/// Returns whether the signal came in time.
bool WaitForHandlePumping(Threading::Waitable& object, std::chrono::milliseconds timeout = Forever);

/// Serves the calls that have arrived, and returns.
void PumpMessagesSkippingInput();
