#pragma once

#include "interfaces/UpdateUI.h"
#include "platform/text/Text.h"

/// Tells open user interfaces what changed.
class IUIManager
{
public:
    virtual ~IUIManager() = default;

    /// Queues the notification for the control that is registered under the key; without one, nothing happens.
    virtual void NotifyControl(const Text& controlKey, UpdateCode code, const Text& text) = 0;
};
