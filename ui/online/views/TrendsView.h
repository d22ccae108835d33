#pragma once

#include "ui/online/views/CustomView.h"

#include <array>
#include <optional>
#include <string>

class Plot;

namespace Online {

class CFdtiPlotControl;

/// Draws live values over time. They arrive with the values of the page. The lines have gaps where the device wasn't
/// asked, or didn't answer. An answer that is merely slow continues them.
class CTrendsView : public CCustomViewBase
{
public:
    void SetControlData(const ViewData& values) override;
    void OnReadMissed() override;
    void Deactivate() override;

protected:
    CTrendsView(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

    virtual void SetupChannels(Plot& plot) = 0;
    /// Called for each new value of a parameter in the chart.
    virtual void OnTrendValue(std::uint32_t parameterId, double value, const std::u16string& unit) = 0;

    void CreateContent() override;
    void FillReportData(Xml::Node& report) override;

    Plot& GetPlot() const;
    /// Returns the value that the page shows, or nothing when it doesn't show a current one.
    std::optional<double> GetShownValue(std::uint32_t parameterId) const;

private:
    std::array<QString, 4> GetOptionNames() const;
    void Draw(const ControlData& item);

    CFdtiPlotControl* m_chart = nullptr;
};

/// Shows the set point and the position of the valve.
class CApSpTrendsView : public CTrendsView
{
public:
    CApSpTrendsView(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
        : CTrendsView(viewId, controller, core)
    {
    }

protected:
    void SetupChannels(Plot& plot) override;
    void OnTrendValue(std::uint32_t parameterId, double value, const std::u16string& unit) override;

private:
    /// Fits the axis of the set point to its unit, which is a percentage or a current.
    void FollowUnit(const std::u16string& unit);

    std::u16string m_setPointUnit = u"%";
    /// Each set point gets one position, although an answer can report it several times.
    bool m_isPositionDue = true;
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
    void OnTrendValue(std::uint32_t parameterId, double value, const std::u16string& unit) override;

private:
    /// Fits the axis to the unit of the device, which is known only once a value has been read.
    void FollowUnit();

    std::u16string m_unit;
    bool m_isFirstValue = true;
};

} // namespace Online
