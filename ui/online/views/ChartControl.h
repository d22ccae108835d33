#pragma once

#include "platform/window/Plot.h"
#include "ui/online/views/ZorvikCustomControl.h"

class CoreAccess;

namespace Online {

/// A chart under a caption. It takes the full width of a page.
class CFdtiPlotControl : public CZorvikCustomControl
{
public:
    CFdtiPlotControl(std::int32_t controlId, std::u16string_view label, CApplicationViewBase& view,
                     IUIController* controller);
    ~CFdtiPlotControl() override;

    Plot& GetPlot() const { return *m_plot; }
    void ClearData() override { m_plot->Clear(); }

    /// Shows the points of a `GraphData` document, up to the first that can't be read. Returns false when they belong
    /// to another page.
    bool LoadGraphData(const std::u16string& text);
    /// Writes the picture into a new temporary file, which lives until the next one is written. Returns its name.
    std::u16string SaveImage(const CoreAccess& core);

private:
    void DeleteImage();

    Plot* m_plot;
    std::u16string m_image;
};

} // namespace Online
