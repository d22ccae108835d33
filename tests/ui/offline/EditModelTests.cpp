#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/text/Format.h"
#include "platform/window/QtText.h"
#include "tests/ui/EntrySteps.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/views/ApplicationViewBase.h"
#include "ui/offline/EditModel.h"

#include <QLineEdit>
#include <QTreeWidgetItem>
#include <gmock/gmock.h>

using namespace testing;

namespace {

class OfflineEditModelTests : public EntrySteps<Offline::CEditModel>
{
protected:
    OfflineEditModelTests()
    {
        SetState(0);
        Start();
    }

    /// Shows the page with the message and these attributes.
    void ShowMessage(std::u16string_view attributes)
    {
        m_core->viewData = Format(u"<V><ControlData tag='12' value='OLD' %s/></V>", attributes);
        Notify(UpdateCode::LayoutChanged);
    }

    /// The state of the page that the core reports: 3 means changed, and 7 changed and partly wrong.
    void SetState(int state)
    {
        m_core->properties[std::u16string(Ui::Property::OfflineUIIcons)] =
            Text(Format(u"<N><ApplicationView viewID='7' state='%d'/></N>", state));
    }
};

} // namespace

TEST_F(OfflineEditModelTests, ButtonsFollowThePage)
{
    struct Case
    {
        const char16_t* message;
        const char16_t* userLevel;
        const char* buttons;
    };
    const Case cases[] = {
        {u"", u"planningEngineer", "CANCEL "},
        {u"modified='1'", u"planningEngineer", "OK CANCEL APPLY "},
        {u"modified='1'", u"observer", "CANCEL "},
        {u"modified='1' semanticError='wrong'", u"planningEngineer", "CANCEL "},
    };
    for (const auto& [message, userLevel, buttons] : cases) {
        Notify(UpdateCode::StatusChanged, Format(u"<DTMInfo userLevel='%s'/>", userLevel));
        ShowMessage(message);
        EXPECT_EQ(GetButtons(), buttons) << ToUtf8(message);
    }
}

TEST_F(OfflineEditModelTests, TransferLocksButtonsAndFieldsUntilItsEnd)
{
    const std::pair<UpdateCode, UpdateCode> transfers[] = {{UpdateCode::UploadStarted, UpdateCode::UploadFinished},
                                                           {UpdateCode::DownloadStarted, UpdateCode::DownloadFinished}};
    for (const auto& [start, end] : transfers) {
        ShowMessage(u"modified='1'");
        Notify(start);
        EXPECT_EQ(GetButtons(), "");
        EXPECT_TRUE(m_controller.GetActiveView()->findChild<QLineEdit*>()->isReadOnly());
        // The pages may have changed, too. They are built anew only at the end.
        const std::u16string label = Format(u"Page %d", static_cast<int>(end));
        m_core->layout = Format(u"<L><NavigationArea><Entry label='%s' assignedApplicationViewId='7' tag='RootItem'/>"
                                u"</NavigationArea></L>",
                                label);
        Notify(UpdateCode::ViewsOutdated);
        const auto getLabel = [this] { return FromQt(m_controller.GetNavigationArea().GetFirstItem()->text(0)); };
        EXPECT_NE(getLabel(), label);
        Notify(end, u"Failed");
        EXPECT_EQ(getLabel(), label);
        EXPECT_FALSE(m_controller.GetActiveView()->findChild<QLineEdit*>()->isReadOnly());
        EXPECT_EQ(GetButtons(), "OK CANCEL APPLY ");
        EXPECT_EQ(m_controller.GetActiveViewId(), 7);
        EXPECT_TRUE(m_controller.GetActiveView());
    }
}

// The next key would close the window.
TEST_F(OfflineEditModelTests, ApplyingPutsTheUserOnNoOtherButton)
{
    ShowMessage(u"modified='1'");
    auto* const apply = m_controller.GetActionArea().findChildren<QPushButton*>().back();
    ASSERT_EQ(apply->text(), "BUTTON_LABEL_APPLY");
    apply->setFocus(Qt::TabFocusReason);
    m_core->viewData = u"<V/>";
    QTest::keyClick(apply, Qt::Key_Space);
    EXPECT_EQ(GetButtons(), "CANCEL ");
    EXPECT_EQ(m_window->focusWidget(), m_controller.GetActiveView());
}

TEST_F(OfflineEditModelTests, TellsTheCoreWhatTheUserDoes)
{
    EXPECT_THAT(Press(ApplyAction), ElementsAre("session Commit"));
    EXPECT_THAT(Press(OkAction), ElementsAre("session Commit", "close"));
    EXPECT_THAT(Press(PrintAction), ElementsAre("PrintRequest=" + std::to_string(OfflineFunction)));
    EXPECT_THAT(Press(CancelAction), ElementsAre("session Cancel", "close"));
    EXPECT_TRUE(m_model.CanClose());
    EXPECT_THAT(m_core->TakeCalls(), IsEmpty());

    // The frame has kept the window open anyway.
    Raise(CValueEvent({7, 1, u"12", false}, u"new", true));
    EXPECT_TRUE(m_model.CanClose());
    EXPECT_THAT(m_core->TakeCalls(), ElementsAre("session Cancel"));
}

TEST_F(OfflineEditModelTests, SendsOnlyWhatTheFieldHasAccepted)
{
    const ValueSource source{7, 1, u"12", false};
    CValueEvent wrong(source, u"wrong", false);
    m_controller.HandleEvent(wrong);
    EXPECT_THAT(m_core->TakeCalls(), IsEmpty());

    m_core->refusal = u"too long";
    CValueEvent text(source, u"a<b&'c'", true);
    m_controller.HandleEvent(text);
    EXPECT_THAT(m_core->TakeCalls(), ElementsAre("Message=a<b&'c'"));
    EXPECT_EQ(text.GetErrorText(), u"too long");
}

TEST_F(OfflineEditModelTests, AsksWhatBecomesOfTheChanges)
{
    using enum Fdt::PressedButton;
    const std::string valid = "OFFLINE_UI_CLOSE_WITH_VALID_MODIFICATIONS";
    const std::string invalid = "OFFLINE_UI_CLOSE_WITH_INVALID_AND_VALID_MODIFICATIONS";
    struct Case
    {
        int state;
        Fdt::PressedButton answer;
        bool mayClose;
        std::vector<std::string> calls;
    };
    const Case cases[] = {
        {0, None, true, {"session Cancel"}},
        {3, Yes, true, {valid, "session Commit"}},
        {3, No, true, {valid, "session Cancel"}},
        {3, Cancel, false, {valid}},
        {7, Cancel, false, {invalid}},
        {7, Ok, true, {invalid, "session Cancel"}},
    };
    for (const Case& test : cases) {
        // The notification about the last change hasn't arrived yet.
        SetState(test.state);
        m_core->answer = test.answer;
        EXPECT_EQ(m_model.CanClose(), test.mayClose) << test.state;
        EXPECT_EQ(m_core->TakeCalls(), test.calls) << test.state;
    }
}

TEST_F(OfflineEditModelTests, RefusedEntriesStayUntilTheUserGivesThemUp)
{
    ExpectThatRefusedEntriesStay();
}

TEST_F(OfflineEditModelTests, EntriesAfterTheEndAreAskedAbout)
{
    ExpectThatLaterEntriesAreAskedAbout();
}

TEST_F(OfflineEditModelTests, CancelGivesUpARefusedEntry)
{
    auto* const field = m_controller.GetActiveView()->findChild<QLineEdit*>();
    m_core->refusal = u"refused";
    field->setFocus();
    QTest::keyClicks(field, "x");
    QTest::keyClick(field, Qt::Key_Return);
    EXPECT_EQ(field->text(), "x");
    Press(CancelAction);
    EXPECT_EQ(field->text(), "");
    EXPECT_TRUE(m_model.CanClose());
}

TEST_F(OfflineEditModelTests, RunningMethodKeepsTheWindowOpen)
{
    EXPECT_THAT(StartMethod(u"Calibrate"), ElementsAre("run Calibrate"));
    EXPECT_THAT(Press(OkAction), ElementsAre("OFFLINEUI_CANNOT_APPLY_CLOSE_UI"));
    EXPECT_THAT(Press(ApplyAction), ElementsAre("OFFLINEUI_CANNOT_APPLY_DATA"));
    EXPECT_FALSE(m_model.CanClose());
    EXPECT_THAT(m_core->TakeCalls(), ElementsAre("OFFLINEUI_CANNOT_CLOSE_UI"));
    EXPECT_EQ(GetButtons(), "");

    Notify(UpdateCode::MethodFinished);
    EXPECT_EQ(GetButtons(), "CANCEL ");
    EXPECT_TRUE(m_model.CanClose());
}

TEST_F(OfflineEditModelTests, BrokenDocumentsLeaveThePageAsItIs)
{
    const auto* const view = m_controller.GetActiveView();
    ASSERT_TRUE(view);
    m_core->viewData = u"<ViewData><ControlData tag='12' value='x'";
    m_core->viewLayouts[7] = u"<L";
    Notify(UpdateCode::LayoutChanged);
    m_core->layout = u"";
    Notify(UpdateCode::ViewsOutdated);
    Notify(UpdateCode::StatusChanged, u"<DTMInfo");
    EXPECT_EQ(m_controller.GetActiveView(), view);
    EXPECT_TRUE(m_controller.GetNavigationArea().updatesEnabled());
}
