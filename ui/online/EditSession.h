#pragma once

#include "interfaces/UpdateUI.h"

#include <QTimer>
#include <string>
#include <string_view>

class CoreAccess;
class CUIController;

namespace Online {

/// The way to the device: the connection that the core keeps for the window, and what the user has changed.
class CEditSession
{
public:
    CEditSession(CUIController& controller, const CoreAccess& core);

    /// The window opens in this state.
    void Start(std::u16string_view state);
    /// Has the core connect, if it isn't, and make sure of the device. Soon after the last time it waits a little, as a
    /// device that doesn't answer must not be asked for without end.
    void Open();
    /// As the core names it.
    void SetState(std::u16string_view state);
    bool IsOnline() const { return m_isOnline; }

    /// Sends the changes to the device.
    void Apply();
    /// How far the device has taken them.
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
