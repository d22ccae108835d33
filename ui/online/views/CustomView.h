#pragma once

#include "ui/common/views/ApplicationViewBase.h"

class CoreAccess;
class CUIController;

namespace Online {

/// A page of the device with content of its own, such as a chart, beside the controls of its description.
///
/// It requests its data, which arrive later with a notification.
class CCustomViewBase : public CApplicationViewBase
{
public:
    /// The buttons of such pages, by their ids and actions.
    enum Button : std::int32_t
    {
        PrintButton = 19100,
        RefreshButton = 19101,
        ResetButton = 19102,
    };

    static bool IsCustomViewId(std::int32_t viewId);
    /// Creates the view and requests its data. Returns null for an ordinary view.
    static std::unique_ptr<CCustomViewBase> Create(std::int32_t viewId, const Xml::Node& element,
                                                   CUIController& controller, const CoreAccess& core);

    /// Clears the shown data and requests new ones.
    void Refresh();
    /// Makes the core create a report of the page.
    void PrintReport();

    /// Called when the core has read a histogram or a log, or has failed to. Returns whether it was meant for this
    /// page.
    bool OnCustomData(const std::u16string& text);

    /// Data that could not be read count as not available. So the page requests them again when it is next opened.
    ViewSummarizedInfo GetSummary() const override;

protected:
    CCustomViewBase(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

    /// Adds the controls of the description. The page's own content follows.
    virtual void BuildControls(const Xml::Node& element);
    virtual void CreateContent() = 0;
    virtual std::unique_ptr<ILayoutManager> CreateLayout();
    /// Shows the data that the page has requested. When they could not be read, the element is empty.
    virtual void ShowData(const Xml::Node& /*element*/) {}
    /// Adds the report's data. The id of the page is already there.
    virtual void FillReportData(Xml::Node& report) = 0;

    void AddButton(Button button, std::u16string_view label, std::u16string_view tag = {});
    void EnableButton(Button button, bool enable);

    const CoreAccess& GetCore() const { return m_core; }

private:
    void AddButtons();
    void ClearData();

    CUIController& m_ui;
    const CoreAccess& m_core;
    bool m_hasFailedToRead = false;
};

} // namespace Online
