#include "tests/ui/common/RecordingController.h"
#include "ui/common/views/TabbedApplicationView.h"

#include <QLabel>
#include <QLineEdit>
#include <QTabWidget>
#include <gtest/gtest.h>

namespace {

using Events = std::vector<std::u16string>;

void AddControls(CApplicationViewBase& view, RecordingController& controller, std::u16string_view controls)
{
    const Xml::Document document = Xml::Parse(u"<View>" + std::u16string(controls) + u"</View>").document;
    for (const Xml::Node& control : document.DocumentElement().Children())
        view.RegisterControl(CFdtControlFactory::CreateControl(control, view, &controller));
}

QString GetText(const CApplicationViewBase& view, std::int32_t controlId)
{
    return view.FindControl(controlId)->findChild<QLineEdit*>()->text();
}

TEST(ViewTests, AskForTheirValuesAndShareThemOut)
{
    RecordingController controller;
    CApplicationViewBase view(7, &controller);
    AddControls(view, controller,
                u"<FdtTextControl controlId='3' tag='12'/><FdtTextControl controlId='1' tag='&lt;'/>"
                u"<FdtTextControl controlId='2' tag='12' showInstanceDatasetIcon='1'/>"
                u"<FdtTextControl controlId='3' tag='99'/>"                                    // the id is taken
                u"<FdtButtonControl controlId='4' tag='Reset' showInstanceDatasetIcon='1'/>"); // has no value
    EXPECT_EQ(view.BuildListOfControls(),
              u"<ListOfControls id=\"7\"><Control tag=\"&lt;\" showInstanceDatasetIcon=\"0\"/>"
              u"<Control tag=\"12\" showInstanceDatasetIcon=\"1\"/>"
              u"<Control tag=\"12\" showInstanceDatasetIcon=\"0\"/>"
              u"<Control tag=\"Reset\" showInstanceDatasetIcon=\"0\"/></ListOfControls>");

    view.SetControlData(ReadViewData(u"<V><ControlData tag='12' value='a'/><X><ControlData tag='&lt;' value='b'/></X>"
                                     u"<ControlData tag='12' value='c'/></V>"));
    EXPECT_EQ(GetText(view, 1) + GetText(view, 2) + GetText(view, 3), "baa");
}

TEST(ViewTests, HaveTheStateOfTheirWorstControl)
{
    RecordingController controller;
    CApplicationViewBase view(7, &controller);
    AddControls(view, controller,
                u"<FdtTextControl controlId='1' tag='1'/><FdtTextControl controlId='2' tag='2'/>"
                u"<FdtOptionControl controlId='3' tag='3'/>");
    const auto show = [&](std::u16string_view first, std::u16string_view second) {
        view.SetControlData(ReadViewData(u"<V><ControlData tag='1' " + std::u16string(first) +
                                         u"/><ControlData tag='2' " + std::u16string(second) + u"/></V>"));
        return view.GetSummary().tag;
    };
    EXPECT_EQ(show(u"refreshing='1'", u"modified='1'"), u"2");
    EXPECT_EQ(show(u"modified='1'", u"modified='1'"), u"2"); // the same state isn't reported again
    EXPECT_TRUE(view.HasApplicableChanges());
    EXPECT_EQ(controller.events, Events{u"state of view 7"});

    EXPECT_EQ(show(u"semanticError='x'", u"semanticError='x'"), u"1");
    EXPECT_FALSE(view.HasApplicableChanges());
    EXPECT_FALSE(view.HasBlockingInput());
    // A wrong value of the device doesn't keep the user from working, but a wrong change does.
    controller.events.clear();
    show(u"semanticError='x'", u"semanticError='x' modified='1'");
    EXPECT_TRUE(view.HasBlockingInput());
    EXPECT_EQ(controller.events, Events{u"state of view 7"});

    // The others have their data when one can't read its own.
    EXPECT_ANY_THROW(view.SetControlData(
        ReadViewData(u"<V><ControlData tag='1' available='0'/><ControlData tag='3' enabled='x'/></V>")));
    EXPECT_EQ(view.GetViewState(), DataState::NotAvailable);
}

TEST(ViewTests, MakeRoomForLongTexts)
{
    RecordingController controller;
    std::u16string words;
    for (int i = 0; i < 100; ++i)
        words += u"word ";
    for (const std::u16string_view kind : {u"FdtStaticTextControl", u"FdtCustomComboBoxControl"}) {
        CApplicationViewBase view(7, &controller);
        view.SetLayoutManager(std::make_unique<CSingleColumnLayout>(view));
        AddControls(view, controller,
                    u"<" + std::u16string(kind) +
                        u" controlId='1' tag='1'/><FdtButtonControl controlId='2' tag='ok' label='OK'/>");
        view.Arrange();
        view.SetControlData(ReadViewData(u"<V><ControlData tag='1' label='" + words + u"'/></V>"));
        const CFdtControlBase* const control = view.FindControl(1);
        const auto labels = control->findChildren<QLabel*>();
        EXPECT_TRUE(std::ranges::all_of(labels, [](const QLabel* label) {
            return label->text().isEmpty() || label->height() >= label->heightForWidth(label->width());
        }));
        EXPECT_GT(view.FindControl(2)->y(), control->geometry().bottom());
        EXPECT_GE(control->height(), control->childrenRect().height());
    }
}

TEST(ViewTests, ShowOnePageOfSeveral)
{
    RecordingController controller;
    CTabbedApplicationView view(7, &controller);
    for (const std::int32_t id : {8, 9}) {
        auto page = std::make_unique<CApplicationViewBase>(id, &controller);
        AddControls(*page, controller, u"<FdtTextControl controlId='1' tag='12'/>");
        view.AddPage(u"R&D", std::move(page));
    }
    const auto& tabs = *view.findChild<QTabWidget*>();
    const auto getPage = [&](int index) { return dynamic_cast<CApplicationViewBase*>(tabs.widget(index)); };

    view.Activate();
    view.SetControlData(ReadViewData(u"<V><ControlData tag='12' value='a' semanticError='x'/></V>"));
    const_cast<QTabWidget&>(tabs).setCurrentIndex(1);
    EXPECT_FALSE(getPage(0)->IsActive());
    EXPECT_TRUE(getPage(1)->IsActive());
    EXPECT_EQ(GetText(*getPage(0), 1) + GetText(*getPage(1), 1), "a");
    EXPECT_TRUE(view.BuildListOfControls().starts_with(u"<ListOfControls id=\"9\">"));
    EXPECT_TRUE(view.HasControlWithTag(u"12"));

    const ViewSummarizedInfo summary = view.GetSummary();
    EXPECT_EQ(summary.state, DataState::SemanticError);
    EXPECT_EQ(summary.viewId, 7);
}

} // namespace
