#include "ui/common/shell/LayoutDescriptionParser.h"

#include "interfaces/ui/DocumentNames.h"
#include "platform/window/Look.h"
#include "platform/xml/Document.h"
#include "runtime/BaseException.h"
#include "runtime/Conversions.h"
#include "ui/common/controls/ControlFactory.h"
#include "ui/common/controls/LenientNumber.h"
#include "ui/common/controls/ValueControl.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"
#include "ui/common/views/TabbedApplicationView.h"

#include <QScopedValueRollback>

namespace {

std::u16string_view GetAttribute(const Xml::Node& element, std::u16string_view name, std::u16string_view defaultText)
{
    const Xml::Node attribute = element.FindAttribute(name);
    return attribute ? attribute.Value() : defaultText;
}

std::int32_t ReadViewId(const Xml::Node& view)
{
    return static_cast<std::int32_t>(TextToULong(view.GetAttribute(Ui::Attribute::ViewId)));
}

/// A text that isn't a number counts as true.
bool HasDivider(const Xml::Node& view)
{
    try {
        return CConversions::to_long(GetAttribute(view, Ui::Attribute::VerticalDivider, u"0")) != 0;
    } catch (const std::exception&) {
        return true;
    }
}

int WidthOfLabels(const Xml::Node& view)
{
    int width = 0;
    for (const Xml::Node& label : view.SelectNodes(u"./*/@label"))
        width = std::max(width, TextWidth(label.Value(), Font::Bold));
    return width;
}

/// Sets the label width for the controls that are created while it exists.
class LabelWidthScope
{
public:
    explicit LabelWidthScope(const Xml::Node& view) : m_width(CValueControl::labelWidth)
    {
        if (CConversions::to_bool(view.GetAttribute(Ui::Attribute::AutoSizeLabels)))
            CValueControl::labelWidth = WidthOfLabels(view);
    }

private:
    const QScopedValueRollback<int> m_width;
};

/// Adds the controls of the element to the view.
void FillView(CApplicationViewBase& view, const Xml::Node& element)
{
    const LabelWidthScope labelWidth(element);
    view.SetHelpContextId(TextToULong(element.GetAttribute(Ui::Attribute::ViewHelpContextId)));
    view.SetLayoutManager(CreateLayoutManager(GetAttribute(element, Ui::Attribute::LayoutManager, u"DummyLayout"), view,
                                              HasDivider(element)));
    for (const Xml::Node& control : element.Children())
        view.RegisterControl(CFdtControlFactory::CreateControl(control, view, view.GetController()));
    view.Arrange();
}

std::unique_ptr<CApplicationViewBase> CreateGenericView(const Xml::Node& element, IUIController& controller)
{
    auto view = std::make_unique<CApplicationViewBase>(ReadViewId(element), &controller);
    FillView(*view, element);
    return view;
}

std::unique_ptr<CApplicationViewBase> CreateTabbedView(const Xml::Node& element, IUIController& controller)
{
    const LabelWidthScope labelWidth(element);
    auto view = std::make_unique<CTabbedApplicationView>(ReadViewId(element), &controller);
    view->SetHelpContextId(TextToULong(element.GetAttribute(Ui::Attribute::ViewHelpContextId)));
    for (const Xml::Node& page : element.SelectNodes(u"./GenericView"))
        view->AddPage(GetAttribute(page, Ui::Attribute::Label, u"GenericView"), CreateGenericView(page, controller));
    return view;
}

void AddEntry(CNavigationArea& navigation, const Xml::Node& entry, QTreeWidgetItem* parent)
{
    const auto viewId =
        static_cast<std::int32_t>(TextToULong(entry.GetAttribute(Ui::Attribute::AssignedApplicationViewId)));
    QTreeWidgetItem* const item = navigation.InsertItem(viewId, entry.GetAttribute(Ui::Attribute::Label),
                                                        entry.GetAttribute(Ui::Attribute::Tag), parent);
    for (const Xml::Node& child : entry.SelectNodes(u"./Entry"))
        AddEntry(navigation, child, item);
}

} // namespace

void CLayoutDescriptionParser::Parse(std::u16string_view description)
{
    const Xml::Document document = Xml::Parse(description).document;
    if (!document)
        return;
    const std::int32_t selectedView = CNavigationArea::GetViewId(m_navigation.GetSelectedItem());

    const bool hasEntries = ParseNavigationArea(document);
    ParseApplicationArea(document);

    if (!hasEntries)
        return;
    QTreeWidgetItem* const item = selectedView == -1 ? nullptr : m_navigation.FindItemByViewId(selectedView);
    m_navigation.Select(item ? item : m_navigation.GetFirstItem());
}

bool CLayoutDescriptionParser::ParseNavigationArea(const Xml::Document& document)
{
    const std::vector<Xml::Node> entries = document.SelectNodes(u"//NavigationArea/Entry");
    if (!entries.empty())
        m_navigation.DeleteAll();
    for (const Xml::Node& entry : entries)
        AddEntry(m_navigation, entry, nullptr);

    const Xml::Node hide = document.SelectSingleNode(u"//NavigationArea/@hide");
    if (hide && hide.Value() == u"1")
        m_controller.HideNavigationArea(true);
    return !entries.empty();
}

void CLayoutDescriptionParser::ParseApplicationArea(const Xml::Document& document)
{
    const Xml::Node area = document.SelectSingleNode(u"//ApplicationArea");
    if (!area)
        return;
    for (const Xml::Node& element : area.Children()) {
        if (std::unique_ptr<CApplicationViewBase> view = CreateView(element))
            m_controller.AddView(std::move(view));
    }
}

std::unique_ptr<CApplicationViewBase> CLayoutDescriptionParser::CreateView(const Xml::Node& element)
{
    if (!element.IsElement())
        return nullptr;
    if (element.Name() == u"TabbedContainer")
        return CreateTabbedView(element, m_controller);
    if (element.Name() != u"GenericView")
        return nullptr;
    if (std::unique_ptr<CApplicationViewBase> view = CreateCustomView(element))
        return view;
    return CreateGenericView(element, m_controller);
}

std::unique_ptr<CApplicationViewBase> CLayoutDescriptionParser::CreateCustomView(const Xml::Node& element)
{
    if (!m_customViews)
        return nullptr;
    try {
        return m_customViews->CreateCustomView(ReadViewId(element), element);
    } catch (...) {
        // Fall back to an ordinary page, which at least shows the values.
        LogCurrentException(u"");
        return nullptr;
    }
}
