#pragma once

#include <QTimer>
#include <cstdint>
#include <string>
#include <vector>

class CConsistencyUploaderProxy;
class CoreAccess;
class CUIController;

namespace Online {

/// Fills the shown page with the values that the core knows, and has the core ask the device for new ones.
class CPageValues
{
public:
    /// Also reads how often live values are asked for.
    CPageValues(CUIController& controller, const CoreAccess& core, const CConsistencyUploaderProxy& upload);

    /// What the core knows now. Returns the list of the page's controls, empty when there is no page.
    std::u16string Show();
    /// Has all values of the page read once, and live values again and again.
    void Read();
    /// The page is left.
    void StopReading();
    /// The core has news of a parameter, which the page may not even show.
    void ShowParameter(const std::u16string& parameterId);

private:
    void ReadLiveValues();

    CUIController& m_controller;
    const CoreAccess& m_core;
    const CConsistencyUploaderProxy& m_upload;
    QTimer m_timer;
    bool m_isReadQueued = false;
    std::vector<std::int32_t> m_liveParameters;
};

} // namespace Online
