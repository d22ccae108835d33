#include "ui/online/views/CustomView.h"

#include "interfaces/ui/CustomViewNames.h"
#include "interfaces/ui/DocumentNames.h"
#include "interfaces/ui/PropertyNames.h"
#include "platform/window/Look.h"
#include "platform/xml/Document.h"
#include "runtime/Conversions.h"
#include "runtime/XMLUtilities.h"
#include "ui/common/controls/ButtonControl.h"
#include "ui/common/controls/ControlFactory.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/model/CoreAccess.h"
#include "ui/common/model/ReportRequest.h"
#include "ui/common/shell/UIController.h"
#include "ui/online/views/EventLogView.h"
#include "ui/online/views/HistogramView.h"
#include "ui/online/views/TrendsView.h"
#include "ui/online/views/ZorvikCustomControl.h"

#include <algorithm>

namespace Online {

namespace {

template <typename View>
std::unique_ptr<CCustomViewBase> Make(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
{
    return std::make_unique<View>(viewId, controller, core);
}

struct CustomView
{
    std::int32_t viewId;
    std::unique_ptr<CCustomViewBase> (*make)(std::int32_t, CUIController&, const CoreAccess&);
    /// The label of the button that reads all data again. Pages with live data have none.
    std::u16string_view refreshLabel;
    std::u16string_view resetLabel;
    std::u16string_view resetMethod;
};

constexpr CustomView customViews[] = {
    {Ui::Page::OperationTrend, Make<CApSpTrendsView>, {}, {}, {}},
    {Ui::Page::TemperatureTrend, Make<CTemperatureTrendView>, {}, {}, {}},
    {Ui::Page::ErrorLog, Make<CEventLogView>, u"Refresh Event Log", {}, {}},
    {Ui::Page::StrokeTestLog, Make<CEventLogView>, u"Refresh Event Log", {}, {}},
    {Ui::Page::TravelHistogram, Make<CHistogramView>, u"Refresh Histogram", u"Reset Travel Histogram",
     u"fTravelHistogramReset"},
    {Ui::Page::TemperatureHistogram, Make<CHistogramView>, u"Refresh Histogram", u"Reset Temp Histogram",
     u"fTempHistogramReset"},
};

const CustomView* FindCustomView(std::int32_t viewId)
{
    const auto found = std::ranges::find(customViews, viewId, &CustomView::viewId);
    return found == std::end(customViews) ? nullptr : found;
}

} // namespace

CCustomViewBase::CCustomViewBase(std::int32_t viewId, CUIController& controller, const CoreAccess& core)
    : CApplicationViewBase(viewId, &controller), m_ui(controller), m_core(core)
{
}

bool CCustomViewBase::IsCustomViewId(std::int32_t viewId)
{
    return FindCustomView(viewId) != nullptr;
}

std::unique_ptr<CCustomViewBase> CCustomViewBase::Create(std::int32_t viewId, const Xml::Node& element,
                                                         CUIController& controller, const CoreAccess& core)
{
    const CustomView* const kind = FindCustomView(viewId);
    if (!kind)
        return nullptr;
    std::unique_ptr<CCustomViewBase> view = kind->make(viewId, controller, core);
    view->SetLayoutManager(view->CreateLayout());
    view->BuildControls(element);
    view->CreateContent();
    view->AddButtons();
    view->Arrange();
    core.SetProperty(Ui::Property::RefreshCustomView, static_cast<std::uint32_t>(viewId));
    return view;
}

void CCustomViewBase::BuildControls(const Xml::Node& element)
{
    for (const Xml::Node& control : element.Children())
        RegisterControl(CFdtControlFactory::CreateControl(control, *this, GetController()));
}

std::unique_ptr<ILayoutManager> CCustomViewBase::CreateLayout()
{
    return std::make_unique<CSingleColumnLayout>(*this);
}

void CCustomViewBase::AddButtons()
{
    const CustomView& kind = *FindCustomView(GetViewId());
    if (!kind.refreshLabel.empty()) {
        AddButton(RefreshButton, kind.refreshLabel);
        EnableButton(RefreshButton, false);
    }
    AddButton(PrintButton, u"Print PDF Report");
    EnableButton(PrintButton, false); // There is nothing to print yet.
    if (!kind.resetLabel.empty())
        AddButton(ResetButton, kind.resetLabel, kind.resetMethod);
}

void CCustomViewBase::AddButton(Button button, std::u16string_view label, std::u16string_view tag)
{
    const Xml::Document document = Xml::Document::Create();
    ControlDescription description(CXMLUtilities::AddElement(document, u"FdtButtonControl",
                                                             {{Ui::Attribute::ControlId, button},
                                                              {Ui::Attribute::ActionId, button},
                                                              {Ui::Attribute::Label, label},
                                                              {Ui::Attribute::Tag, tag}}));
    RegisterControl(std::make_unique<CFdtButtonControl>(description, *this, GetController()));
}

void CCustomViewBase::EnableButton(Button button, bool enable)
{
    CFdtControlBase* const control = FindControl(button);
    if (!control)
        return;
    ControlData state;
    state.enabled = CConversions::bool_to_string(enable);
    control->SetControlData(state);
}

void CCustomViewBase::ClearData()
{
    for (const auto& [id, control] : GetControls()) {
        if (auto* const custom = dynamic_cast<CZorvikCustomControl*>(control))
            custom->ClearData();
    }
}

bool CCustomViewBase::OnCustomData(const std::u16string& text)
{
    const Xml::Document document = Xml::Parse(text).document;
    const Xml::Node element = document ? document.DocumentElement() : Xml::Node();
    if (!element || static_cast<std::int32_t>(TextToULong(element.GetAttribute(Ui::Attribute::ViewId))) != GetViewId())
        return false;
    m_hasFailedToRead = element.GetAttribute(Ui::Attribute::Available) == u"0";
    ClearData();
    ShowData(element);
    EnableButton(RefreshButton, true);
    EnableButton(PrintButton, !m_hasFailedToRead);
    return true;
}

ViewSummarizedInfo CCustomViewBase::GetSummary() const
{
    ViewSummarizedInfo summary = CApplicationViewBase::GetSummary();
    if (m_hasFailedToRead)
        summary.state = std::max(summary.state, DataState::NotAvailable);
    return summary;
}

void CCustomViewBase::Refresh()
{
    ClearData();
    EnableButton(RefreshButton, false);
    EnableButton(PrintButton, false);
    m_core.SetProperty(Ui::Property::RefreshCustomView, static_cast<std::uint32_t>(GetViewId()));
}

void CCustomViewBase::PrintReport()
{
    RequestReport(m_core, m_ui.GetTextResource(), GetViewId(), [this](Xml::Node& report) { FillReportData(report); });
}

} // namespace Online
