#pragma once

#include "platform/window/Plot.h"
#include "ui/online/views/ZorvikCustomControl.h"

class CoreAccess;

namespace Online {

/// A chart under a caption. It takes the full width of a page.
class CFdtiPlotControl : public CZorvikCustomControl
{
public:
    CFdtiPlotControl(std::int32_t controlId, std::u16string_view label, IApplicationView& view,
                     IUIController* controller);
    ~CFdtiPlotControl() override;

    Plot& GetPlot() const { return *m_plot; }
    void ClearData() override { m_plot->Clear(); }

    /// Adds the points of a `GraphData` element, up to the first unreadable one.
    void AddPoints(const Xml::Node& graph);
    /// Saves the chart to a temporary file and returns its name. The file exists until the next call.
    std::u16string SaveImage(const CoreAccess& core);

private:
    void DeleteImage();

    Plot* m_plot;
    std::u16string m_image;
};

} // namespace Online
