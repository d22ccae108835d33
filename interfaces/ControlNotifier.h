#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/text/Text.h"

/// Sends notifications to the open user interfaces. Any thread may call it, and doesn't wait for the delivery.
class IControlNotifier
{
public:
    virtual ~IControlNotifier() = default;
    /// Does nothing when no such control is open.
    virtual void NotifyControl(const Text& progId, UpdateCode code, const Text& text) = 0;
    virtual void NotifyAllControls(UpdateCode code, const Text& text) = 0;
};
