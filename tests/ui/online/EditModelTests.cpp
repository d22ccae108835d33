#include "interfaces/ui/UserInterfaces.h"
#include "tests/support/ManualClock.h"
#include "tests/support/WaitFor.h"
#include "tests/ui/EntrySteps.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationViewBase.h"
#include "ui/online/EditModel.h"

#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <QMenuBar>
#include <QMessageBox>
#include <QProgressBar>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QToolButton>
#include <QTreeWidget>
#include <algorithm>
#include <functional>
#include <gmock/gmock.h>
#include <set>

using namespace testing;

namespace {

/// Its button reads the values of the page again.
constexpr std::int32_t refreshAction = 12;

const ValueSource onlineField{7, 1, u"12", false};
const ValueSource storedField{7, 1, u"12", true};

class OnlineEditModelTests : public EntrySteps<Online::CEditModel>
{
protected:
    OnlineEditModelTests()
    {
        m_core->properties[u"IsIdentityCheckNeeded"] = Text(u"0");
        m_core->properties[u"IsConsistencyUploadNeeded"] = Text(u"0");
        m_core->properties[u"CyclicTimeInterval"] = 20;
        m_core->startedEditActions = {EditSessionAction::CheckConsistency};
        m_core->information = u"<DTMInfo state='Online' userLevel='planningEngineer'/>";
        m_core->viewData = MakeData(u"modified='0'");
        m_controller.ApplyDtmInfo(m_core->information);
        Start();
    }

    static Text MakeData(std::u16string_view attributes)
    {
        return Format(u"<ViewData><ControlData tag='12' parameterID='12' value='OLD' %s/></ViewData>", attributes);
    }
    /// Changes a value on the page. It isn't written yet.
    void ChangePage()
    {
        m_core->viewData = MakeData(u"modified='1'");
        Raise(CValueEvent(onlineField, u"NEW", true));
    }

    /// Returns the enabled parts of the window: the tree, the toolbar and the buttons.
    std::string GetUsable() const
    {
        std::string usable = m_window->findChild<QTreeWidget*>()->isEnabled() ? "tree " : "";
        const CToolbarArea& toolbar = m_controller.GetToolbarArea();
        if (!toolbar.isHidden() && std::ranges::all_of(toolbar.findChildren<QToolButton*>(), &QWidget::isEnabled))
            usable += "toolbar ";
        return usable + GetButtons();
    }
    /// The field gets another value.
    void Tell(std::u16string_view value, UpdateCode code = UpdateCode::ValueRefreshed)
    {
        m_core->viewData = Format(u"<V><ControlData tag='12' parameterID='12' refreshing='1' value='%s'/></V>", value);
        Notify(code, u"12");
        ProcessEvents();
    }
    /// The page begins with the button of a method.
    void ShowMethodButton()
    {
        m_core->viewLayouts[7] = u"<L><ApplicationArea><GenericView viewId='7' layoutManager='SingleColumnLayout'>"
                                 u"<FdtButtonControl controlId='1' tag='Calibrate' actionId='5' label='Calibrate'/>"
                                 u"<FdtTextControl controlId='2' tag='12'/></GenericView></ApplicationArea></L>";
        Notify(UpdateCode::LayoutChanged);
        ProcessEvents();
    }
    /// The last one on the page.
    QLineEdit& GetEntry() const { return *m_controller.GetActiveView()->findChildren<QLineEdit*>().back(); }

    // The window pauses between its attempts to reach the device.
    ManualClock m_clock;
};

/// A tool that shows the window in a tab, and a text in another one.
struct TabbedTool
{
    explicit TabbedTool(QWidget& control) : window(control)
    {
        tabs.addTab(&window, "Control");
        tabs.addTab(&text, "Text");
        tabs.show();
        tabs.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&tabs));
    }
    ~TabbedTool() { window.setParent(nullptr); }

    QWidget& window;
    QTabWidget tabs;
    QLineEdit text;
};

/// A page of a method with a value to enter.
constexpr const char16_t* methodPage =
    u"<MethodPage><L><ApplicationArea><GenericView viewId='1' layoutManager='SingleColumnLayout'>"
    u"<FdtTextControl tag='5' label='Time'/></GenericView></ApplicationArea></L>"
    u"<Response clicked='cancel'><Value tag='5' value='0'/></Response></MethodPage>";
/// One that only asks whether to go on.
constexpr const char16_t* questionPage =
    u"<MethodPage><L><ApplicationArea><GenericView viewId='1' layoutManager='SingleColumnLayout'>"
    u"<FdtButtonControl tag='ok' label='OK'/></GenericView></ApplicationArea></L>"
    u"<Response clicked='cancel'/></MethodPage>";
/// One that only shows a value.
constexpr const char16_t* resultPage =
    u"<MethodPage><L><ApplicationArea><GenericView viewId='1' layoutManager='SingleColumnLayout'>"
    u"<FdtTextControl tag='5' label='Time' enabled='0'/></GenericView></ApplicationArea></L>"
    u"<Response clicked='cancel'/></MethodPage>";

} // namespace

TEST_F(OnlineEditModelTests, TellsTheCoreWhatTheUserDoes)
{
    EXPECT_THAT(Raise(CValueEvent(onlineField, u"NEW", true)),
                ElementsAre("Message=NEW", "session RunPostEditActions", "session RunPreEditActions", "read Message"));
    EXPECT_THAT(Raise(CValueEvent(onlineField, u"WRONG", false)), IsEmpty());
    EXPECT_THAT(Raise(CValueEvent(storedField, u"a'<&\"", true)),
                ElementsAre("session ApplyValue", HasSubstr("newValue=\"a'&lt;&amp;&quot;\""),
                            "session RunPreEditActions", "read Message"));
    EXPECT_THAT(Raise(CValueEvent({7, 1, u"name"}, u"NEW", true)), IsEmpty());
    EXPECT_THAT(Press(NavigationAction), IsEmpty());
    EXPECT_THAT(Press(PrintAction), ElementsAre("PrintRequest=" + std::to_string(OnlineFunction)));
    EXPECT_THAT(Press(refreshAction), ElementsAre("session RunPreEditActions", "read Message"));
    EXPECT_THAT(Press(ApplyAction), ElementsAre("session Commit", "session RunPreEditActions", "read Message"));
    Notify(UpdateCode::WritingFinished);
    m_core->startsMethods = VARIANT_FALSE;
    EXPECT_THAT(StartMethod(u"Calibrate"), Contains("run Calibrate"));
    EXPECT_THAT(GetUsable(), HasSubstr("tree"));
}

TEST_F(OnlineEditModelTests, OkWritesAndCancelDiscardsBeforeTheWindowCloses)
{
    EXPECT_THAT(Press(OkAction), AllOf(Contains("session Commit"), Contains("close"), Not(Contains("session Cancel"))));
    EXPECT_TRUE(m_model.CanClose());
    // Changes that are being written must still reach the device.
    EXPECT_THAT(Shutdown(), ElementsAre("session ConfirmClose", "session CancelConsistencyUpload"));
}

TEST_F(OnlineEditModelTests, ClosedWindowLeavesNoChangesBehind)
{
    ChangePage();
    EXPECT_THAT(Shutdown(), IsSupersetOf({"session ConfirmClose", "session CancelConsistencyUpload"}));
}

TEST_F(OnlineEditModelTests, ChangesThatWaitAreNotSaidToBeWritten)
{
    const auto isShown = [this](const char* text) {
        const auto labels = m_window->findChildren<QLabel*>();
        return std::ranges::find(labels, text, &QLabel::text) != labels.end();
    };
    for (const bool isBusy : {true, false}) {
        m_core->properties[u"IsDeviceBusy"] = Text(isBusy ? u"1" : u"0");
        ChangePage();
        Press(ApplyAction);
        EXPECT_EQ(isShown("changesWait_label"), isBusy);
        EXPECT_EQ(isShown("applyModifiedParameters_label"), !isBusy);
        Notify(UpdateCode::WritingStarted, u"1");
        EXPECT_TRUE(isShown("applyModifiedParameters_label"));
        Notify(UpdateCode::WritingFinished);
        EXPECT_FALSE(isShown("applyModifiedParameters_label"));
    }
}

TEST_F(OnlineEditModelTests, ShowsWhatTheCoreTells)
{
    const auto& progress = *m_window->findChild<QProgressBar*>();
    Notify(UpdateCode::WritingStarted, u"12");
    Notify(UpdateCode::WritingProgress, u"5");
    EXPECT_EQ(progress.maximum(), 12);
    EXPECT_EQ(progress.value(), 5);
    EXPECT_FALSE(progress.isHidden());
    Notify(UpdateCode::WritingFinished);
    EXPECT_TRUE(progress.isHidden());
    m_core->TakeCalls();

    for (const UpdateCode code :
         {UpdateCode::DownloadFinished, UpdateCode::UploadFinished, UpdateCode::DeviceDataChanged}) {
        Notify(code);
        EXPECT_THAT(m_core->TakeCalls(), Contains("read Message"));
    }
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Online'/>");
    EXPECT_THAT(m_core->TakeCalls(), AllOf(Contains("read Message"), Not(Contains("session CheckConsistency"))));
    EXPECT_FALSE(GetEntry().isReadOnly());
}

TEST_F(OnlineEditModelTests, RefusedValueIsNotReadOver)
{
    m_core->refusal = u"too long";
    CValueEvent event(onlineField, u"NEW", true);
    m_controller.HandleEvent(event);
    EXPECT_EQ(event.GetErrorText(), u"too long");
    EXPECT_THAT(m_core->TakeCalls(), ElementsAre("Message=NEW"));
}

TEST_F(OnlineEditModelTests, FailedValueIsNotShownAsTaken)
{
    GetEntry().setFocus();
    GetEntry().selectAll();
    m_core->resultOfSetting = E_FAIL;
    QTest::keyClicks(&GetEntry(), "NEW");
    QTest::keyClick(&GetEntry(), Qt::Key_Return);
    EXPECT_EQ(GetEntry().text(), "OLD");
}

TEST_F(OnlineEditModelTests, EveryLockOpensAgainWhenItsWorkHasFailed)
{
    struct Case
    {
        const char* name;
        std::function<void()> start;
        UpdateCode end;
        const char16_t* result;
    };
    const Case cases[] = {
        {"upload", [this] { Notify(UpdateCode::ConsistencyCheckStarted); }, UpdateCode::ConsistencyCheckFinished,
         u"error"},
        {"cancelled upload", [this] { Notify(UpdateCode::ConsistencyCheckStarted); },
         UpdateCode::ConsistencyCheckFinished, u"canceled"},
        {"identity check", [this] { Notify(UpdateCode::IdentityCheckStarted); }, UpdateCode::IdentityCheckFinished,
         u"2"},
        {"apply",
         [this] {
             ChangePage();
             Press(ApplyAction);
             m_core->viewData = MakeData(u"modified='0'");
         },
         UpdateCode::WritingFinished, u""},
        {"method", [this] { StartMethod(u"Calibrate"); }, UpdateCode::MethodFinished, u""},
        {"edit action",
         [this] {
             m_core->startedEditActions = {EditSessionAction::RunPostEditActions};
             Raise(CValueEvent(onlineField, u"NEW", true));
             m_core->startedEditActions.clear();
         },
         UpdateCode::EditActionFinished, u""},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        test.start();
        EXPECT_THAT(GetUsable(), Not(HasSubstr("tree")));
        Notify(test.end, test.result);
        EXPECT_EQ(GetUsable(), "tree toolbar CANCEL ");
        EXPECT_EQ(m_controller.GetActiveViewId(), 7);
        EXPECT_TRUE(m_window->findChild<QProgressBar*>()->isHidden());
        EXPECT_TRUE(m_model.CanClose());
    }
}

TEST_F(OnlineEditModelTests, WhatOverlapsUnlocksNothingForTheOther)
{
    struct Work
    {
        std::string name;
        std::function<void()> start;
        UpdateCode end;
        /// What it keeps the user from.
        std::set<std::string> locks;
        /// Work that can't start meanwhile.
        std::set<std::string> excludes;
    };
    const std::set<std::string> treeAndToolbar{"tree", "toolbar"}, all{"tree", "toolbar", "OK", "CANCEL", "APPLY"};
    const Work works[] = {
        {"identity check",
         [this] { Notify(UpdateCode::IdentityCheckStarted); },
         UpdateCode::IdentityCheckFinished,
         treeAndToolbar,
         {"upload"}},
        {"upload",
         [this] { Notify(UpdateCode::ConsistencyCheckStarted); },
         UpdateCode::ConsistencyCheckFinished,
         treeAndToolbar,
         {"identity check"}},
        {"method", [this] { StartMethod(u"Calibrate"); }, UpdateCode::MethodFinished, all, {"edit action", "apply"}},
        {"edit action",
         [this] {
             m_core->startedEditActions = {EditSessionAction::RunPostEditActions};
             Raise(CValueEvent(onlineField, u"NEW", true));
             m_core->startedEditActions.clear();
         },
         UpdateCode::EditActionFinished,
         all,
         {"method", "apply"}},
        {"apply", [this] { Press(ApplyAction); }, UpdateCode::WritingFinished, {"tree", "OK", "APPLY"}, {}},
    };
    const auto expectLocks = [&](std::initializer_list<const Work*> running) {
        std::string usable;
        for (const char* part : {"tree", "toolbar", "OK", "CANCEL", "APPLY"}) {
            if (std::ranges::none_of(running, [&](const Work* work) { return work->locks.contains(part); }))
                usable += std::string(part) + " ";
        }
        EXPECT_EQ(GetUsable(), usable);
    };

    ChangePage();
    for (const Work& first : works) {
        for (const Work& second : works) {
            if (&first == &second || first.excludes.contains(second.name))
                continue;
            for (const bool endsInOrder : {true, false}) {
                SCOPED_TRACE(first.name + ", " + second.name + (endsInOrder ? "" : ", which ends first"));
                first.start();
                expectLocks({&first});
                second.start();
                expectLocks({&first, &second});
                Notify(endsInOrder ? first.end : second.end);
                expectLocks({endsInOrder ? &second : &first});
                Notify(endsInOrder ? second.end : first.end);
                expectLocks({});
                EXPECT_EQ(m_controller.GetActiveViewId(), 7);
            }
        }
    }
}

TEST_F(OnlineEditModelTests, AsksBeforeChangesAreLostWithThePageOrTheWindow)
{
    using enum Fdt::PressedButton;
    struct Case
    {
        const char16_t* state;
        Fdt::PressedButton answer;
        bool mayLeave;
        std::string call;
    };
    const Case cases[] = {
        {u"modified='1'", Yes, true, "session Commit"},
        {u"modified='1'", No, true, "session ConfirmClose"},
        {u"modified='1'", Cancel, false, ""},
        {u"modified='1' semanticError='wrong'", Ok, true, "session ConfirmClose"},
        {u"modified='1' semanticError='wrong'", Cancel, false, ""},
    };
    for (const auto& [state, answer, mayLeave, call] : cases) {
        for (const bool isClosing : {false, true}) {
            SCOPED_TRACE(testing::PrintToString(std::pair(call, isClosing)));
            m_controller.ActivateView(7);
            m_core->viewData = MakeData(state);
            Raise(CValueEvent(onlineField, u"NEW", true));
            m_core->answer = answer;
            if (isClosing) {
                EXPECT_EQ(m_model.CanClose(), mayLeave);
            } else {
                CViewChangingEvent event(7, 8);
                m_controller.HandleEvent(event);
                EXPECT_EQ(event.isChangeAllowed, mayLeave);
                // A hidden page would go on to report its changes.
                EXPECT_EQ(m_controller.GetView(7) == nullptr, mayLeave);
            }
            const std::vector<std::string> calls = m_core->TakeCalls();
            EXPECT_THAT(calls, Contains(StartsWith("CUSTOM_VIEW_CHANGE")));
            EXPECT_TRUE(call.empty() ? !Matches(Contains(StartsWith("session")))(calls)
                                     : Matches(Contains(call))(calls));
            Notify(UpdateCode::WritingFinished);
        }
    }
}

// The core knows of a lost line while the window is still asking.
TEST_F(OnlineEditModelTests, OffersToWriteOnlyWithAConnection)
{
    using enum Fdt::PressedButton;
    for (const bool isLostDuringQuestion : {false, true}) {
        for (const Fdt::PressedButton answer : {Ok, Cancel}) {
            for (const bool isClosing : {false, true}) {
                SCOPED_TRACE(testing::PrintToString(std::tuple(isLostDuringQuestion, answer == Ok, isClosing)));
                const Text offline = u"<DTMInfo state='CommunicationSet'/>";
                m_core->information = isLostDuringQuestion ? Text(u"<DTMInfo state='Online'/>") : offline;
                m_core->onQuestion = [&](std::string_view question) {
                    m_core->information = offline;
                    m_core->answer = question == "CUSTOM_VIEW_CHANGE_MESSAGE" ? Yes : answer;
                };
                m_controller.ActivateView(7);
                ChangePage();
                CViewChangingEvent event(7, 8);
                if (!isClosing)
                    m_controller.HandleEvent(event);
                EXPECT_EQ(isClosing ? m_model.CanClose() : event.isChangeAllowed, answer == Ok);
                const std::vector<std::string> calls = m_core->TakeCalls();
                EXPECT_THAT(calls, Contains("CUSTOM_VIEW_CHANGE_WITHOUT_CONNECTION_MESSAGE"));
                EXPECT_THAT(calls, Contains("CUSTOM_VIEW_CHANGE_MESSAGE").Times(isLostDuringQuestion ? 1 : 0));
                EXPECT_THAT(calls, Not(Contains("session Commit")));
                EXPECT_THAT(calls, Contains("session ConfirmClose").Times(answer == Ok ? 1 : 0));
            }
        }
    }
}

TEST_F(OnlineEditModelTests, TheStatusAreaSaysNothingOfAPageThatWasLeft)
{
    const auto isMissingValueShown = [this] {
        const auto panes = m_controller.GetStatusArea().findChildren<QWidget*>();
        return std::ranges::any_of(panes, [](const QWidget* pane) { return pane->toolTip().contains("UI_TEXT_37"); });
    };
    m_core->viewData = MakeData(u"available='0'");
    Notify(UpdateCode::DeviceDataChanged);
    EXPECT_TRUE(isMissingValueShown());

    m_core->viewData = MakeData(u"available='1'");
    m_core->viewLayouts[8] = u"<L><ApplicationArea><GenericView viewId='8' layoutManager='SingleColumnLayout'>"
                             u"<FdtTextControl controlId='1' tag='12'/></GenericView></ApplicationArea></L>";
    CViewChangingEvent event(7, 8);
    m_controller.HandleEvent(event);
    m_controller.ActivateView(8);
    EXPECT_EQ(m_controller.GetActiveViewId(), 8);
    EXPECT_FALSE(isMissingValueShown());
}

TEST_F(OnlineEditModelTests, ClosedWindowLeavesARunningWriteAlone)
{
    ChangePage();
    m_core->viewData = MakeData(u""); // What is applied no longer counts as changed.
    Press(ApplyAction);
    EXPECT_TRUE(m_model.CanClose());
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("CUSTOM_VIEW_CHANGE"))));
    EXPECT_THAT(Shutdown(), Not(Contains("session Cancel")));
}

// The message about them says that there is no connection, so the user doesn't ask for another one.
TEST_F(OnlineEditModelTests, NoSecondMessageFollowsWhenChangesAreLostWithTheLine)
{
    ChangePage();
    m_core->answer = Fdt::PressedButton::Yes;
    CViewChangingEvent leave(7, 8);
    m_controller.HandleEvent(leave);
    EXPECT_THAT(m_core->TakeCalls(), Contains("session Commit"));

    m_core->properties[u"IsIdentityCheckNeeded"] = Text(u"1");
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='CommunicationSet'/>");
    m_core->TakeCalls();
    CViewActivatedEvent activation(8);
    m_controller.HandleEvent(activation);
    const auto hasChecked = [this] { return std::ranges::count(m_core->calls, "session CheckConsistency") > 0; };
    m_clock.Advance(std::chrono::seconds(5));
    ASSERT_TRUE(WaitFor(hasChecked));
    EXPECT_THAT(m_core->calls, Contains("RepeatedCheck"));
}

TEST_F(OnlineEditModelTests, RefusedEntriesStayUntilTheUserGivesThemUp)
{
    ExpectThatRefusedEntriesStay();
}

TEST_F(OnlineEditModelTests, EntriesAfterTheEndAreAskedAbout)
{
    ExpectThatLaterEntriesAreAskedAbout();
}

TEST_F(OnlineEditModelTests, UserTypesOnWhileThePageIsRebuilt)
{
    GetEntry().setFocus();
    GetEntry().setCursorPosition(1);
    for (const char key : {'N', 'E', 'W'}) {
        QTest::keyClick(&GetEntry(), key);
        Notify(UpdateCode::ViewsOutdated);
        ProcessEvents();
    }
    EXPECT_EQ(GetEntry().text(), "ONEWLD");
}

TEST_F(OnlineEditModelTests, MethodGetsTheLastChoice)
{
    StartMethod(u"Unlock");
    Notify(UpdateCode::MethodPage,
           u"<MethodPage><L><ApplicationArea><GenericView viewId='1' layoutManager='SingleColumnLayout'>"
           u"<FdtCustomComboBoxControl tag='5'><Choice caption='Yes' tag='0'/><Choice caption='No' tag='1'/>"
           u"</FdtCustomComboBoxControl></GenericView></ApplicationArea></L><ControlData tag='5' value='0'/>"
           u"<Response clicked='cancel'><Value tag='5' value='0'/></Response></MethodPage>");
    auto* const list = m_controller.GetActiveView()->findChild<QComboBox*>();
    list->setFocus();
    for (const Qt::Key key : {Qt::Key_Down, Qt::Key_Return, Qt::Key_Up, Qt::Key_Return})
        QTest::keyClick(list, key);
    EXPECT_THAT(AnswerPage(u"ok"), ElementsAre(HasSubstr("<Value tag=\"5\" value=\"0\"/>")));
}

TEST_F(OnlineEditModelTests, ShowsTheNewsOfItsPageOnly)
{
    m_core->viewData = u"<ControlData tag='12' value='NEWS'/>";
    Notify(UpdateCode::ValueRefreshed, u"13");
    EXPECT_EQ(GetEntry().text(), "OLD");
    Notify(UpdateCode::ValueRefreshed, u"12");
    EXPECT_EQ(GetEntry().text(), "NEWS");
}

TEST_F(OnlineEditModelTests, RebuiltPageKeepsFocusAndHalfTypedText)
{
    m_core->viewLayouts[7] = u"<L><ApplicationArea><GenericView viewId='7' layoutManager='SingleColumnLayout'>"
                             u"<FdtTextControl tag='11' label='Other'/><FdtTextControl tag='12' label='Message'/>"
                             u"</GenericView></ApplicationArea></L>";
    Notify(UpdateCode::LayoutChanged);
    GetEntry().setFocus();
    GetEntry().selectAll();
    QTest::keyClicks(&GetEntry(), "HALF");
    const QPointer<QLineEdit> former = &GetEntry();
    Notify(UpdateCode::ViewsOutdated);
    ProcessEvents();
    EXPECT_FALSE(former);
    EXPECT_EQ(GetEntry().text(), "HALF");
    EXPECT_TRUE(GetEntry().hasFocus());
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("Message="))));
    QTest::keyClick(&GetEntry(), Qt::Key_Return);
    EXPECT_THAT(m_core->TakeCalls(), Contains("Message=HALF"));
}

// It was meant for the former valve.
TEST_F(OnlineEditModelTests, HalfTypedTextIsGivenUpWhenTheDeviceIsExchanged)
{
    GetEntry().setFocus();
    QTest::keyClicks(&GetEntry(), "7");
    Notify(UpdateCode::DeviceExchanged);
    ProcessEvents();
    EXPECT_EQ(GetEntry().text(), "OLD");
    QTest::keyClick(&GetEntry(), Qt::Key_Return);
    ProcessEvents();
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(HasSubstr("Message="))));
}

TEST_F(OnlineEditModelTests, SendsNothingFromAFieldThatHasBecomeReadOnly)
{
    const auto type = [this] {
        GetEntry().setFocus();
        GetEntry().selectAll();
        QTest::keyClicks(&GetEntry(), "HALF");
        m_core->TakeCalls();
    };
    type();
    Notify(UpdateCode::StatusChanged, u"<DTMInfo userLevel='observer'/>");
    GetEntry().clearFocus();
    EXPECT_EQ(GetEntry().text(), "OLD");
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("Message="))));

    Notify(UpdateCode::StatusChanged, u"<DTMInfo userLevel='planningEngineer'/>");
    type();
    m_core->viewLayouts[7] =
        u"<L><ApplicationArea><GenericView viewId='7' layoutManager='SingleColumnLayout'>"
        u"<FdtTextControl controlId='1' tag='12' enabled='0'/></GenericView></ApplicationArea></L>";
    Notify(UpdateCode::LayoutChanged);
    ProcessEvents();
    EXPECT_EQ(GetEntry().text(), "OLD");
    GetEntry().clearFocus();
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("Message="))));
}

TEST_F(OnlineEditModelTests, HalfTypedTextStaysWhileTheLineIsLost)
{
    for (const bool isBackInTime : {false, true}) {
        GetEntry().setFocus();
        GetEntry().selectAll();
        QTest::keyClicks(&GetEntry(), "HALF");
        Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Aborted'/>");
        Notify(UpdateCode::ViewsOutdated);
        ProcessEvents();
        EXPECT_TRUE(GetEntry().isReadOnly());
        EXPECT_EQ(GetEntry().text(), "HALF");
        if (isBackInTime)
            Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Online'/>");
        m_core->TakeCalls();
        QTest::keyClick(&GetEntry(), Qt::Key_Return);
        // The user hasn't asked for the device, so no message may tell him that it is missing.
        EXPECT_THAT(m_core->TakeCalls(), AllOf(Contains("Message=HALF"), Not(Contains("session CheckConsistency"))));
        Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Online'/>");
    }
}

TEST_F(OnlineEditModelTests, RebuiltNavigationKeepsThePageAndTheFocus)
{
    m_core->layout = u"<L><NavigationArea><Entry label='Other' assignedApplicationViewId='8' tag='RootItem'/>"
                     u"<Entry label='Page' assignedApplicationViewId='7'/></NavigationArea></L>";
    m_core->viewLayouts[8] = u"<L><ApplicationArea><GenericView viewId='8'/></ApplicationArea></L>";
    Notify(UpdateCode::ViewsOutdated);
    ChangePage();
    auto* const tree = m_window->findChild<QTreeWidget*>();
    tree->setFocus();
    ASSERT_TRUE(tree->hasFocus());
    m_core->TakeCalls();
    for (const UpdateCode code : {UpdateCode::IdentityCheckStarted, UpdateCode::IdentityCheckFinished})
        Notify(code, u"2");
    ProcessEvents();
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("CUSTOM_VIEW_CHANGE"))));
    EXPECT_EQ(m_controller.GetActiveViewId(), 7);
    EXPECT_TRUE(tree->hasFocus());
}

TEST_F(OnlineEditModelTests, BrokenDocumentsLeaveThePageAsItIs)
{
    const auto* const view = m_controller.GetActiveView();
    m_core->layout = u"<L";
    m_core->viewLayouts[7] = u"";
    m_core->viewData = u"<ViewData>";
    for (const UpdateCode code : {UpdateCode::LayoutChanged, UpdateCode::ViewsOutdated, UpdateCode::StatusChanged})
        Notify(code, u"<");
    EXPECT_EQ(m_controller.GetActiveView(), view);
    EXPECT_EQ(GetEntry().text(), "OLD");
}

TEST_F(OnlineEditModelTests, LostDeviceIsAskedForWhenTheUserNeedsIt)
{
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Aborted'/>");
    EXPECT_TRUE(GetEntry().isReadOnly());
    m_core->TakeCalls();
    // The last attempt was only a moment ago, so there is no new one yet.
    EXPECT_THAT(Press(refreshAction), Not(Contains("session CheckConsistency")));
}

TEST_F(OnlineEditModelTests, LiveValuesAreReadAgainAndAgain)
{
    m_core->viewData = MakeData(u"refreshing='1'");
    Press(refreshAction);
    const auto isRead = [this] { return Matches(Contains("read Message"))(m_core->TakeCalls()); };
    EXPECT_TRUE(WaitFor(isRead));
    EXPECT_TRUE(WaitFor(isRead));
    Notify(UpdateCode::ConsistencyCheckStarted);
    m_core->TakeCalls();
    EXPECT_FALSE(QTest::qWaitFor(isRead, 100));
}

TEST_F(OnlineEditModelTests, MethodGetsWhatTheUserHasEntered)
{
    m_controller.ApplyDtmInfo(u"<DTMInfo userLevel='observer'/>");
    StartMethod(u"Calibrate");
    Notify(UpdateCode::MethodPage, methodPage);
    EXPECT_FALSE(GetEntry().isReadOnly());
    EXPECT_THAT(Raise(CValueEvent({999999, 1, u"5"}, u"30", true)), IsEmpty());
    EXPECT_THAT(Raise(CValueEvent({999999, 1, u"5"}, u"wrong", false)), IsEmpty());
    EXPECT_THAT(AnswerPage(u"ok"),
                ElementsAre(AllOf(HasSubstr("clicked=\"ok\""), HasSubstr("<Value tag=\"5\" value=\"30\"/>"))));
    EXPECT_TRUE(GetEntry().isReadOnly());
    Notify(UpdateCode::MethodFinished);
    EXPECT_EQ(m_controller.GetUserLevel(), u"observer");
}

TEST_F(OnlineEditModelTests, NothingPushesAMethodAside)
{
    m_core->layout = u"<L><NavigationArea><Entry label='Other' assignedApplicationViewId='8' tag='RootItem'/>"
                     u"<Entry label='Page' assignedApplicationViewId='7'/></NavigationArea></L>";
    m_core->viewLayouts[8] = u"<L><ApplicationArea><GenericView viewId='8'/></ApplicationArea></L>";
    const QPointer<QWidget> page = m_controller.GetActiveView();
    StartMethod(u"Calibrate");
    // The connection was lost, so the device is identified and read first.
    for (const UpdateCode code : {UpdateCode::IdentityCheckStarted, UpdateCode::IdentityCheckFinished,
                                  UpdateCode::ConsistencyCheckStarted, UpdateCode::ConsistencyCheckFinished})
        Notify(code);
    Notify(UpdateCode::MethodPage, methodPage);
    for (const UpdateCode code : {UpdateCode::ViewsOutdated, UpdateCode::LayoutChanged, UpdateCode::WritingFinished})
        Notify(code);
    EXPECT_EQ(m_controller.GetActiveViewId(), 999999);
    EXPECT_EQ(GetUsable(), "");
    EXPECT_TRUE(page);

    // In the end, the user is on the same page again and sees what has changed meanwhile.
    Notify(UpdateCode::MethodFinished);
    ProcessEvents();
    EXPECT_FALSE(page);
    EXPECT_EQ(m_controller.GetActiveViewId(), 7);
    EXPECT_EQ(m_window->findChild<QTreeWidget*>()->currentItem()->text(0), "Page");
}

TEST_F(OnlineEditModelTests, DevicePreparesAPageOnce)
{
    m_core->startedEditActions = {EditSessionAction::RunPreEditActions};
    Press(refreshAction);
    EXPECT_THAT(GetUsable(), Not(HasSubstr("tree")));
    Notify(UpdateCode::EditActionStarted, methodPage);
    EXPECT_EQ(m_controller.GetActiveViewId(), 999999);
    Notify(UpdateCode::EditActionFinished);
    EXPECT_EQ(m_controller.GetActiveViewId(), 7);
    EXPECT_THAT(GetUsable(), HasSubstr("tree"));
    EXPECT_THAT(Press(refreshAction), Not(Contains("session RunPreEditActions")));
}

TEST_F(OnlineEditModelTests, ShownDeviceViewKeepsItsCurvesUnlessTheyMayBeWrong)
{
    constexpr std::int32_t trends = 1005021;
    m_core->layout = u"<L><NavigationArea><Entry label='Trends' assignedApplicationViewId='1005021' tag='RootItem'/>"
                     u"</NavigationArea></L>";
    m_core->viewLayouts[trends] = u"<L><ApplicationArea><GenericView viewId='1005021'/></ApplicationArea></L>";
    Notify(UpdateCode::ViewsOutdated);
    const QPointer<QWidget> view = m_controller.GetView(trends);
    ASSERT_TRUE(view);
    Notify(UpdateCode::ViewsOutdated);
    ProcessEvents();
    EXPECT_EQ(m_controller.GetActiveView(), view);

    const Text layout = std::exchange(m_core->layout, u"<L");
    Notify(UpdateCode::ViewsOutdated);
    ProcessEvents();
    EXPECT_EQ(m_controller.GetActiveView(), view);

    m_core->layout = layout;
    Notify(UpdateCode::StatusChanged, u"<DTMInfo languageChanged='1'/>");
    ProcessEvents();
    EXPECT_FALSE(view);

    // Another valve may answer a check. The method must end before the view is replaced.
    const QPointer<QWidget> next = m_controller.GetActiveView();
    ASSERT_TRUE(next);
    StartMethod(u"Calibrate");
    for (const UpdateCode code :
         {UpdateCode::IdentityCheckStarted, UpdateCode::ViewsOutdated, UpdateCode::IdentityCheckFinished})
        Notify(code);
    ProcessEvents();
    EXPECT_TRUE(next);
    Notify(UpdateCode::MethodFinished);
    ProcessEvents();
    EXPECT_FALSE(next);
    EXPECT_EQ(m_controller.GetActiveViewId(), trends);
}

TEST_F(OnlineEditModelTests, RunningMethodIsCancelledOnlyWhenTheUserAgrees)
{
    StartMethod(u"Calibrate");
    EXPECT_FALSE(m_model.CanClose());
    m_core->TakeCalls();
    m_core->answer = Fdt::PressedButton::No;
    EXPECT_THAT(Press(CancelAction), ElementsAre("ONLINEUI_ASK_CLOSE_UI"));
    m_core->answer = Fdt::PressedButton::Yes;
    EXPECT_THAT(Press(CancelAction), ElementsAre("ONLINEUI_ASK_CLOSE_UI", "session Cancel", "close"));
    EXPECT_TRUE(m_model.CanClose());
    EXPECT_THAT(Shutdown(), ElementsAre("session ConfirmClose", "cancel method", "session CancelConsistencyUpload"));
}

TEST_F(OnlineEditModelTests, ArrivingValueDoesntMixWithWhatTheUserTypes)
{
    const struct
    {
        const char16_t* former;
        /// The selected digits. A field that is entered with the Tab key is selected as a whole.
        int start, length;
        const char16_t* news;
        const char* typed;
    } cases[] = {
        {u"9.9", 0, 3, u"10.1", "5"},       {u"", 0, 0, u"2.5", "5"},          {u"50.4", 3, 1, u"50.3", "50.5"},
        {u"99.9", 3, 1, u"100.1", "100.5"}, {u"50.4", 4, 0, u"50.3", "50.35"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(ToUtf8(test.former));
        for (const UpdateCode code : {UpdateCode::ValueRefreshed, UpdateCode::ViewsOutdated}) {
            Tell(test.former);
            GetEntry().setFocus();
            GetEntry().setSelection(test.start, test.length);
            Tell(test.news, code);
            QTest::keyClick(&GetEntry(), '5');
            EXPECT_EQ(GetEntry().text().toStdString(), test.typed);
            m_controller.GetActiveView()->GiveUpEntries();
        }
    }
}

TEST_F(OnlineEditModelTests, OldLiveValuesDontLookCurrentWhileTheDeviceIsBusy)
{
    m_core->viewData = MakeData(u"refreshing='1' available='1'");
    Press(refreshAction);
    const auto& view = *m_controller.GetActiveView();
    ASSERT_EQ(view.GetViewState(), DataState::Refreshing);
    // Another window tests the valve, so nobody has read the value for too long.
    m_core->properties[u"IsDeviceBusy"] = Text(u"1");
    m_core->viewData = MakeData(u"refreshing='1' available='0'");
    const auto isDue = [this] { return Matches(Contains("read Message"))(m_core->TakeCalls()); };
    ASSERT_TRUE(WaitFor(isDue));
    EXPECT_EQ(view.GetViewState(), DataState::NotAvailable);
    // What the user enters isn't old.
    m_core->viewData = MakeData(u"refreshing='1' available='0' modified='1'");
    Press(refreshAction);
    ASSERT_TRUE(WaitFor(isDue));
    EXPECT_EQ(view.GetViewState(), DataState::Modified);
}

TEST_F(OnlineEditModelTests, NewsOfTheLineLeaveThePageOfAMethodAlone)
{
    StartMethod(u"Simulate");
    Notify(UpdateCode::MethodPage, methodPage);
    GetEntry().setFocus(Qt::TabFocusReason);
    QTest::keyClicks(&GetEntry(), "30\r");
    m_core->viewData = u"<ViewData><ControlData tag='5' parameterID='5' value='0'/></ViewData>";
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Online'/>");
    EXPECT_EQ(GetEntry().text(), "30");
    EXPECT_THAT(AnswerPage(u"ok"), Contains(HasSubstr("<Value tag=\"5\" value=\"30\"/>")));
}

TEST_F(OnlineEditModelTests, MethodThatWaitsForTheDeviceSaysSo)
{
    const auto isSaid = [this] {
        const auto labels = m_window->findChildren<QLabel*>();
        return std::ranges::find(labels, "procedureWaits_label", &QLabel::text) != labels.end();
    };
    m_core->properties[u"IsDeviceBusy"] = Text(u"1");
    for (const auto& [code, text] :
         {std::pair(UpdateCode::MethodPage, methodPage), {UpdateCode::MethodFinished, u""}}) {
        StartMethod(u"Calibrate");
        EXPECT_TRUE(isSaid());
        Notify(code, text);
        EXPECT_FALSE(isSaid());
        Notify(UpdateCode::MethodFinished);
    }
    m_core->properties[u"IsDeviceBusy"] = Text(u"0");
    StartMethod(u"Calibrate");
    EXPECT_FALSE(isSaid());
}

TEST_F(OnlineEditModelTests, UserFindsHisFieldAsHeLeftIt)
{
    TabbedTool tool(*m_window);
    Tell(u"1.0");
    GetEntry().setFocus();
    GetEntry().selectAll();
    tool.tabs.setCurrentIndex(1);
    Tell(u"2.5");
    tool.text.clearFocus(); // as after the last button on a page
    tool.tabs.setCurrentIndex(0);
    EXPECT_EQ(GetEntry().selectedText(), "2.5");
    QLineEdit(&tool.tabs).setFocus(); // as when the tool opens another window
    EXPECT_EQ(GetEntry().selectedText(), "2.5");

    // A half-typed number is entered when he looks away, but he goes on with it.
    const auto lookAtOtherTab = [&] {
        tool.tabs.setCurrentIndex(1);
        tool.tabs.setCurrentIndex(0);
    };
    const auto save = [&] {
        GetEntry().clearFocus();
        GetEntry().setFocus();
    };
    for (const std::function<void()>& lookAway : {std::function<void()>(lookAtOtherTab), {save}}) {
        GetEntry().setFocus();
        GetEntry().selectAll();
        QTest::keyClicks(&GetEntry(), "4");
        m_core->viewData = u"<V><ControlData tag='12' parameterID='12' value='4.0'/></V>";
        lookAway();
        QTest::keyClicks(&GetEntry(), "2");
        EXPECT_EQ(GetEntry().text(), "42");
        m_controller.GetActiveView()->GiveUpEntries();
        lookAway();
        QTest::keyClick(&GetEntry(), Qt::Key_Return);
        EXPECT_EQ(GetEntry().text(), "4.0");
    }
    GetEntry().selectAll();
    {
        QWidget other;
        other.show();
        other.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
        Tell(u"10.5");
    }
    tool.tabs.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool.tabs));
    QTest::keyClick(tool.tabs.windowHandle(), '5');
    EXPECT_EQ(GetEntry().text(), "5");
}

// Otherwise, whoever writes in another part of the tool would press the buttons of a calibration.
TEST_F(OnlineEditModelTests, MethodTakesNoKeysThatAreMeantForOthers)
{
    QSplitter tool;
    QLineEdit other;
    tool.addWidget(m_window.get());
    tool.addWidget(&other);
    tool.show();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    StartMethod(u"Calibrate");
    other.setFocus();
    for (const UpdateCode code : {UpdateCode::MethodPage, UpdateCode::MethodFinished}) {
        Notify(code, methodPage);
        EXPECT_EQ(tool.focusWidget(), &other);
    }

    GetEntry().setFocus();
    StartMethod(u"Calibrate");
    m_window->hide();
    for (const UpdateCode code : {UpdateCode::MethodPage, UpdateCode::MethodFinished}) {
        EXPECT_FALSE(m_window->isAncestorOf(tool.focusWidget()));
        Notify(code, methodPage);
    }
    EXPECT_FALSE(m_window->isAncestorOf(tool.focusWidget()));
    m_window->setParent(nullptr);
}

// The field with the focus is gone when he returns. The next one may be the button of a calibration.
TEST_F(OnlineEditModelTests, MethodThatGoesOnUnseenPutsTheUserOnNoButton)
{
    ShowMethodButton();
    TabbedTool tool(*m_window);
    m_controller.GetActiveView()->findChild<QPushButton*>()->setFocus(Qt::TabFocusReason);
    StartMethod(u"Calibrate");
    for (const UpdateCode code : {UpdateCode::MethodPage, UpdateCode::ViewsOutdated, UpdateCode::MethodFinished}) {
        tool.tabs.setCurrentIndex(1);
        Notify(code, methodPage);
        ProcessEvents();
        tool.tabs.setCurrentIndex(0);
        EXPECT_EQ(tool.tabs.focusWidget(), m_controller.GetActiveView());
    }
}

TEST_F(OnlineEditModelTests, AClickCountsWhileThePageCountsDown)
{
    StartMethod(u"Simulate");
    Notify(UpdateCode::MethodPage, questionPage);
    const auto getButton = [this] { return m_controller.GetActiveView()->findChild<QPushButton*>(); };
    QTest::mousePress(getButton(), Qt::LeftButton);
    std::u16string later = questionPage;
    later.insert(later.find(u"<Response"), u"<ControlData tag='ok' label='1 s'/>");
    Notify(UpdateCode::MethodPage, later.c_str());
    EXPECT_EQ(getButton()->text(), "1 s");
    QTest::mouseRelease(getButton(), Qt::LeftButton);
    EXPECT_THAT(m_core->TakeCalls(), Contains(HasSubstr("clicked=\"ok\"")));
}

// The countdown of the page before has ended, and its "Cancel" was where this page has "OK".
TEST_F(OnlineEditModelTests, NobodyConfirmsAPageThatReplacesACountdownUnseen)
{
    StartMethod(u"Simulate");
    Notify(UpdateCode::MethodPage, resultPage);
    Notify(UpdateCode::MethodPage, questionPage);
    m_core->TakeCalls();
    for (const bool isSeen : {false, true}) {
        QTest::mouseClick(m_controller.GetActiveView()->findChild<QPushButton*>(), Qt::LeftButton);
        EXPECT_EQ(!m_core->TakeCalls().empty(), isSeen);
        m_clock.Advance(std::chrono::seconds(1));
    }
}

// A page has changed meanwhile, as after most methods. The key that the user presses next must not start another one.
TEST_F(OnlineEditModelTests, MethodPutsTheUserOnNoButton)
{
    ShowMethodButton();
    for (const bool hasChanged : {false, true}) {
        m_controller.GetActiveView()->findChild<QPushButton*>()->setFocus(Qt::TabFocusReason);
        StartMethod(u"Calibrate");
        Notify(UpdateCode::MethodPage, methodPage);
        EXPECT_EQ(m_window->focusWidget(), &GetEntry());
        for (const char16_t* const page : {questionPage, resultPage}) {
            Notify(UpdateCode::MethodPage, page);
            EXPECT_EQ(m_window->focusWidget(), m_controller.GetActiveView());
        }
        if (hasChanged)
            Notify(UpdateCode::ViewsOutdated);
        Notify(UpdateCode::MethodFinished);
        ProcessEvents();
        EXPECT_EQ(m_window->focusWidget(), m_controller.GetActiveView()) << hasChanged;
    }
}

// Nothing can be used meanwhile. If the key led to another part of the tool, the next page would not get the focus.
TEST_F(OnlineEditModelTests, TabKeyStaysInTheWindowWhileAMethodWorks)
{
    QSplitter tool;
    QLineEdit other;
    tool.addWidget(&other);
    tool.addWidget(m_window.get());
    tool.show();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    GetEntry().setFocus();
    StartMethod(u"Calibrate");
    Notify(UpdateCode::MethodPage, questionPage);
    const auto press = [&](Qt::Key key) {
        QWidget* const field = QApplication::focusWidget();
        QTest::keyClick(field ? field : &tool, key);
    };
    for (const Qt::Key key : {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Tab})
        press(key);
    EXPECT_THAT(m_core->TakeCalls(), Contains(HasSubstr("clicked=\"ok\"")));
    Notify(UpdateCode::MethodPage, questionPage);
    EXPECT_EQ(tool.focusWidget(), m_controller.GetActiveView());
    m_window->setParent(nullptr);
    other.setParent(nullptr);
}

// A message takes the keys of the user who is writing. He goes on when he has answered it.
TEST_F(OnlineEditModelTests, UserGoesOnWithHisNumberAfterAMessage)
{
    m_window->show();
    m_window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(m_window.get()));
    Tell(u"1.0");
    GetEntry().setFocus();
    GetEntry().selectAll();
    QTest::keyClicks(&GetEntry(), "4");
    m_core->viewData = u"<V><ControlData tag='12' parameterID='12' value='4.0'/></V>";
    {
        QMessageBox message(QMessageBox::Information, "Title", "Text", QMessageBox::Ok);
        message.open();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&message));
        EXPECT_TRUE(message.isAncestorOf(QApplication::focusWidget()));
    }
    m_window->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(m_window.get()));
    ASSERT_EQ(QApplication::focusWidget(), &GetEntry());
    QTest::keyClicks(&GetEntry(), "2");
    EXPECT_EQ(GetEntry().text(), "42");
}

// The Alt key gives the focus to the menu bar, and returns it.
TEST_F(OnlineEditModelTests, UserGoesOnWithHisNumberAfterAMenu)
{
    QMainWindow tool;
    tool.menuBar()->addMenu("&File");
    tool.setCentralWidget(m_window.get());
    tool.show();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    Tell(u"1.0");
    GetEntry().setFocus();
    GetEntry().selectAll();
    QTest::keyClicks(&GetEntry(), "4");
    m_core->viewData = u"<V><ControlData tag='12' parameterID='12' value='4.0'/></V>";
    QTest::keyClick(tool.windowHandle(), Qt::Key_Alt);
    EXPECT_EQ(QApplication::focusWidget(), tool.menuBar());
    QTest::keyClick(tool.windowHandle(), Qt::Key_Alt);
    QTest::keyClick(tool.windowHandle(), Qt::Key_2);
    EXPECT_EQ(GetEntry().text(), "42");
    m_window->setParent(nullptr);
}

TEST_F(OnlineEditModelTests, WindowThatIsShownAgainEndsNoEntryInTheTool)
{
    ShowMethodButton();
    QSplitter tool;
    QLineEdit other("text");
    tool.addWidget(m_window.get());
    tool.addWidget(&other);
    tool.show();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    m_controller.GetActiveView()->findChild<QPushButton*>()->setFocus(Qt::TabFocusReason);
    other.setFocus();
    other.selectAll();
    m_window->hide();
    m_window->show();
    EXPECT_EQ(QApplication::focusWidget(), &other);
    EXPECT_EQ(other.selectedText(), "text");
    m_window->setParent(nullptr);
    other.setParent(nullptr);
}

// When he writes in another part of the tool, a page of a method must not get his keys.
TEST_F(OnlineEditModelTests, WindowThatIsShownAgainLeavesTheUserWhereHeIs)
{
    QSplitter tool;
    QLineEdit other, next;
    for (QWidget* const part : std::initializer_list<QWidget*>{m_window.get(), &other, &next})
        tool.addWidget(part);
    tool.show();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    GetEntry().setFocus();
    m_window->hide();
    m_window->show();
    EXPECT_EQ(QApplication::focusWidget(), &GetEntry());

    StartMethod(u"Calibrate");
    Notify(UpdateCode::MethodPage, questionPage);
    AnswerPage(u"ok");
    other.setFocus();
    tool.showMinimized();
    ProcessEvents();
    tool.showNormal();
    tool.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tool));
    Notify(UpdateCode::MethodPage, questionPage);
    for (const Qt::Key key : {Qt::Key_A, Qt::Key_Tab, Qt::Key_Space})
        QTest::keyClick(tool.windowHandle(), key);
    EXPECT_EQ(other.text(), "a");
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(HasSubstr("clicked=\"ok\""))));
    for (QWidget* const part : std::initializer_list<QWidget*>{m_window.get(), &other, &next})
        part->setParent(nullptr);
}

TEST_F(OnlineEditModelTests, ArrowKeysLeadThroughTheTabsOfTheTool)
{
    TabbedTool tool(*m_window);
    StartMethod(u"Calibrate");
    Notify(UpdateCode::MethodFinished);
    tool.tabs.setCurrentIndex(1);
    tool.tabs.tabBar()->setFocus();
    QTest::keyClick(tool.tabs.tabBar(), Qt::Key_Left);
    ASSERT_TRUE(m_window->isVisible());
    EXPECT_EQ(QApplication::focusWidget(), tool.tabs.tabBar());
}

// He may have closed another tab with the key that he presses next.
TEST_F(OnlineEditModelTests, UserWhoReturnsIsOnNoButton)
{
    TabbedTool tool(*m_window);
    StartMethod(u"Calibrate");
    Notify(UpdateCode::MethodPage, questionPage);
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    press(Qt::Key_Tab);
    const auto isAnswered = [this] { return Matches(Contains(HasSubstr("clicked=\"ok\"")))(m_core->TakeCalls()); };
    for (const bool doesToolGiveFocus : {false, true}) {
        if (doesToolGiveFocus)
            QObject::connect(&tool.tabs, &QTabWidget::currentChanged, [&] { tool.tabs.currentWidget()->setFocus(); });
        tool.tabs.setCurrentIndex(1);
        tool.tabs.setCurrentIndex(0);
        press(Qt::Key_Space);
        EXPECT_FALSE(isAnswered());
    }
    press(Qt::Key_Tab);
    press(Qt::Key_Space);
    EXPECT_TRUE(isAnswered());
    tool.tabs.disconnect();
}

// The next key would close the window.
TEST_F(OnlineEditModelTests, LostConnectionPutsTheUserOnNoOtherButton)
{
    ShowMethodButton();
    Press(NavigationAction);
    ASSERT_TRUE(m_controller.IsNavigationAreaHidden());
    GetEntry().hide();
    m_controller.GetActiveView()->findChild<QPushButton*>()->setFocus(Qt::TabFocusReason);
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Disconnected'/>");
    EXPECT_EQ(m_window->focusWidget(), m_controller.GetActiveView());
}
