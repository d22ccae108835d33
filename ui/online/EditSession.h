#pragma once

#include "interfaces/UpdateUI.h"

#include <string>
#include <string_view>

class CoreAccess;
class CUIController;

namespace Online {

/// Writes the user's changes to the device, or discards them.
class CEditSession
{
public:
    CEditSession(CUIController& controller, const CoreAccess& core) : m_controller(controller), m_core(core) {}

    /// Sends the changes to the device.
    void Apply();
    /// Shows how many of the changes have been written.
    void ShowProgress(UpdateCode code, const std::u16string& text);
    bool IsApplying() const { return m_isApplying; }
    /// Gives up what the user hasn't applied.
    void DiscardEntries();
    /// Also gives up what was applied and still waits to be written.
    void Cancel();

private:
    void ShowText(std::u16string_view key) const;

    CUIController& m_controller;
    const CoreAccess& m_core;
    bool m_isApplying = false;
};

} // namespace Online
