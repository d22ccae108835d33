#include "platform/window/Look.h"
#include "tests/ui/common/ShellFixture.h"
#include "ui/common/controls/ValueControl.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/UIController.h"
#include "ui/common/views/ApplicationViewBase.h"

#include <QTreeWidget>

namespace {

class LayoutDescriptionParserTests : public ShellFixture
{
protected:
    void Parse(const std::u16string& entries, const std::u16string& views = {})
    {
        m_controller.SetLayoutDescription(u"<UILayoutDescription><NavigationArea>" + entries +
                                          u"</NavigationArea><ApplicationArea>" + views +
                                          u"</ApplicationArea></UILayoutDescription>");
    }

    /// Returns the entries of the tree. Those below an entry are in brackets.
    std::string DescribeTree() const
    {
        const auto describe = [](const auto& self, const QTreeWidgetItem& item) -> std::string {
            std::string text;
            for (int index = 0; index < item.childCount(); ++index) {
                const QTreeWidgetItem& child = *item.child(index);
                text += child.text(0).toStdString() + std::to_string(CNavigationArea::GetViewId(&child)) +
                        (child.childCount() > 0 ? "(" + self(self, child) + ")" : "") + " ";
            }
            return text;
        };
        return describe(describe, *m_window->findChild<QTreeWidget*>()->invisibleRootItem());
    }
};

TEST_F(LayoutDescriptionParserTests, BuildsNavigationAndViews)
{
    Parse(u"<Entry label='A' assignedApplicationViewId='1'><Entry label='B' assignedApplicationViewId='2x'/></Entry>"
          u"<Entry label='C'/>",
          u"<!-- none --><GenericView viewId='1'><FdtTextControl controlId='5'/>text<Unknown/></GenericView><Other/>"
          u"<TabbedContainer viewId='2'><GenericView viewId='3'/></TabbedContainer>");
    EXPECT_EQ(DescribeTree(), "A1(B2 ) C0 ");
    ASSERT_TRUE(m_controller.GetView(1));
    EXPECT_EQ(m_controller.GetView(1)->GetControls().size(), 1u);
    EXPECT_TRUE(m_controller.GetView(2));
    EXPECT_FALSE(m_controller.GetView(3));

    // A description without entries keeps the tree, and replaces only the views that it names.
    m_controller.SetLayoutDescription(u"<L><ApplicationArea><GenericView viewId='1'/></ApplicationArea></L>");
    m_controller.SetLayoutDescription(u"<L><NavigationArea>");
    EXPECT_EQ(DescribeTree(), "A1(B2 ) C0 ");
    EXPECT_TRUE(m_controller.GetView(1)->GetControls().empty());
    EXPECT_TRUE(m_controller.GetView(2));
}

TEST_F(LayoutDescriptionParserTests, KeepsTheSelectedEntry)
{
    const std::u16string entries = u"<Entry assignedApplicationViewId='1'/><Entry assignedApplicationViewId='2'/>";
    Parse(entries, u"<GenericView viewId='1'/><GenericView viewId='2'/>");
    CNavigationArea& navigation = m_controller.GetNavigationArea();
    EXPECT_EQ(CNavigationArea::GetViewId(navigation.GetSelectedItem()), 1);
    navigation.SelectByViewId(2);
    Parse(entries);
    EXPECT_EQ(CNavigationArea::GetViewId(navigation.GetSelectedItem()), 2);
    Parse(u"<Entry assignedApplicationViewId='1'/>");
    EXPECT_EQ(CNavigationArea::GetViewId(navigation.GetSelectedItem()), 1);
}

TEST_F(LayoutDescriptionParserTests, FitsLabelsForOneViewOnly)
{
    SetTextMeasure([](std::u16string_view text, Font) { return 6 * static_cast<int>(text.size()); });
    const std::u16string control = u"<FdtTextControl controlId='1' label='12345'/>";
    Parse(u"", u"<GenericView viewId='1' autoSizeLables='1'>" + control + u"</GenericView><GenericView viewId='2'>" +
                   control + u"</GenericView>");
    const auto widthOf = [this](std::int32_t view) { return m_controller.GetView(view)->FindControl(1)->width(); };
    EXPECT_EQ(widthOf(2) - widthOf(1), 160 - 30);

    // A fault in one view must not affect the next.
    EXPECT_ANY_THROW(
        Parse(u"", u"<GenericView viewId='3' autoSizeLables='1'><FdtTextControl groupType='x'/></GenericView>"));
    EXPECT_EQ(CValueControl::labelWidth, 160);
    EXPECT_FALSE(m_controller.GetView(3));
    SetTextMeasure(nullptr);
}

} // namespace
