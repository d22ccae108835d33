#pragma once

#include <QTimer>
#include <cstdint>
#include <string>
#include <vector>

class CConsistencyUploaderProxy;
class CoreAccess;
class CUIController;

namespace Online {

/// Fills the shown page with the core's values, and makes the core read new ones from the device.
class CPageValues
{
public:
    CPageValues(CUIController& controller, const CoreAccess& core, const CConsistencyUploaderProxy& upload);

    /// Shows the core's current values. Returns the list of the page's controls, or an empty text without a page.
    std::u16string Show();
    /// Starts reading the page from the device: all values once, and live values repeatedly.
    void Read();
    /// Call it when the user leaves the page.
    void StopReading();
    /// Shows the new value of a parameter if it is on the page.
    void ShowParameter(const std::u16string& parameterId);

private:
    void ReadLiveValues();
    void TellOfMissedRead();
    void ShowOldValues();

    CUIController& m_controller;
    const CoreAccess& m_core;
    const CConsistencyUploaderProxy& m_upload;
    QTimer m_timer;
    bool m_isReadQueued = false;
    std::vector<std::int32_t> m_liveParameters;
};

} // namespace Online
