#include "frame/ServeUntil.h"

#include "platform/threads/Apartment.h"
#include "platform/threads/Clock.h"

bool ServeUntil(const std::function<bool()>& condition)
{
    const Clock machine;
    const std::chrono::milliseconds end = machine.Now() + LongestWait;
    bool isMet = false;
    const auto isOver = [&] {
        isMet = condition();
        return isMet || machine.Now() >= end;
    };
    // What the condition depends on may change without a call, so look again and again.
    while (!Threading::Apartment::Current()->WaitUntil(isOver, std::chrono::milliseconds(1))) {
    }
    return isMet;
}
