#pragma once

#include "platform/text/Text.h"

class IDTMNotification;

/// A function of an instance that does something itself when the frame invokes it.
class IFunctionCommand
{
public:
    virtual ~IFunctionCommand() = default;

    /// Tells the notification when the function has finished, under the frame's invoke id.
    virtual void Execute(const Text& invokeId, IDTMNotification& notification) = 0;
};
