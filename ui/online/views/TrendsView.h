#pragma once

#include "ui/online/views/CustomView.h"

#include <array>
#include <optional>

class Plot;

namespace Online {

class CFdtiPlotControl;

/// Draws live values against the time. They come with the values of the page.
class CTrendsView : public CCustomViewBase
{
public:
    void SetControlData(std::u16string_view answer) override;

protected:
    CTrendsView(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

    virtual void SetupChannels(Plot& plot) = 0;
    /// A new value of a parameter.
    virtual void OnTrendValue(std::uint32_t parameterId, double value) = 0;

    void CreateContent() override;
    void FillReportData(Xml::Node& report) override;

    Plot& GetPlot() const;
    /// As the page shows it now; nothing when it doesn't.
    std::optional<double> GetShownValue(std::uint32_t parameterId) const;

    bool m_isFirstValue = true;

private:
    std::array<QString, 4> GetOptionNames() const;

    CFdtiPlotControl* m_chart = nullptr;
};

/// Set point and position of the valve.
class CApSpTrendsView : public CTrendsView
{
public:
    CApSpTrendsView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
        : CTrendsView(viewId, controller, core)
    {
    }

protected:
    void SetupChannels(Plot& plot) override;
    void OnTrendValue(std::uint32_t parameterId, double value) override;
};

class CTemperatureTrendView : public CTrendsView
{
public:
    CTemperatureTrendView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
        : CTrendsView(viewId, controller, core)
    {
    }

protected:
    void SetupChannels(Plot& plot) override;
    void OnTrendValue(std::uint32_t parameterId, double value) override;
};

} // namespace Online
