#pragma once

#include "interfaces/UpdateUI.h"

#include <QTimer>
#include <string>
#include <string_view>

class CoreAccess;
class CUIController;

namespace Online {

/// Manages the window's connection to the device and the user's changes.
class CEditSession
{
public:
    CEditSession(CUIController& controller, const CoreAccess& core);

    /// Starts with the state in which the window opens.
    void Start(std::u16string_view state);
    /// Makes the core connect, if necessary, and check the device. Attempts are at least a few seconds apart, so that a
    /// device that doesn't answer isn't called all the time.
    void Open();
    /// Takes the core's name of the state.
    void SetState(std::u16string_view state);
    bool IsOnline() const { return m_isOnline; }

    /// Sends the changes to the device.
    void Apply();
    /// Shows how many of the changes have been written.
    void ShowProgress(UpdateCode code, const std::u16string& text);
    bool IsApplying() const { return m_isApplying; }
    void Discard();

private:
    CUIController& m_controller;
    const CoreAccess& m_core;
    QTimer m_pause;
    bool m_isOpeningOwed = false;
    bool m_isOnline = false;
    bool m_isApplying = false;
};

} // namespace Online
