#pragma once

#include "ui/common/views/ApplicationView.h"

class CoreAccess;
class CUIController;

namespace Online {

/// A page of the device with content of its own, such as a chart, beside the controls of its description.
///
/// Its data come later, with a notification, after it has asked for them.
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
    /// Null when the view is an ordinary one. The new view has asked for its data.
    static std::unique_ptr<CCustomViewBase> Create(std::int32_t viewId, const Xml::Node& element,
                                                   CUIController& controller, const CoreAccess& core);

    /// Forgets the data that are shown, and asks for new ones.
    virtual void Refresh();
    /// Has the core make a report of the page.
    void PrintReport();

    /// What the core has read for one of these pages. Returns whether it was meant for this one.
    virtual bool OnCustomData(UpdateCode, const std::u16string& /*text*/) { return false; }

protected:
    CCustomViewBase(std::int32_t viewId, CUIController& controller, const CoreAccess& core);

    /// The controls of the description. They are read before the page's own content is added.
    virtual void BuildControls(const Xml::Node& element);
    virtual void CreateContent() = 0;
    virtual std::unique_ptr<ILayoutManager> CreateLayout();
    /// Adds what the report needs besides the id of the page.
    virtual void FillReportData(Xml::Node& report) = 0;

    void AddButton(Button button, std::u16string_view label, std::u16string_view tag = {});
    void EnableButton(Button button, bool enable);

    CUIController& GetUI() const { return m_ui; }
    const CoreAccess& GetCore() const { return m_core; }

private:
    void AddButtons();

    CUIController& m_ui;
    const CoreAccess& m_core;
};

} // namespace Online
