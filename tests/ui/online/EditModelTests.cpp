#include "platform/text/Format.h"
#include "tests/ui/EditModelFixture.h"
#include "ui/common/shell/NavigationArea.h"
#include "ui/common/shell/ToolbarArea.h"
#include "ui/common/views/ApplicationView.h"
#include "ui/online/EditModel.h"

#include <QLineEdit>
#include <QProgressBar>
#include <QTest>
#include <QTreeWidget>
#include <gmock/gmock.h>

using namespace testing;

namespace {

const ValueSource OnlineField{7, 1, u"12", false};
const ValueSource StoredField{7, 1, u"12", true};

class OnlineEditModelTests : public EditModelFixture<Online::CEditModel>
{
protected:
    OnlineEditModelTests()
    {
        m_core->properties[u"IsIdentityCheckNeeded"] = Text(u"0");
        m_core->properties[u"IsConsistencyUploadNeeded"] = Text(u"0");
        m_core->information = u"<DTMInfo state='Online' userLevel='planningEngineer'/>";
        m_core->viewData = MakeData(u"modified='0'");
        m_controller.ApplyDtmInfo(m_core->information);
        Start();
    }

    static Text MakeData(std::u16string_view attributes)
    {
        return Format(u"<ViewData><ControlData tag='12' parameterID='12' value='OLD' %s/></ViewData>", attributes);
    }
    /// The page has changes that are not yet written.
    void ChangePage()
    {
        m_core->viewData = MakeData(u"modified='1'");
        Raise(CTextDataSetEvent(OnlineField, u"NEW", true));
    }

    /// What of the window can be used: the tree, the toolbar, and the buttons.
    std::string GetUsable() const
    {
        std::string usable = m_window->findChild<QTreeWidget*>()->isEnabled() ? "tree " : "";
        if (!m_controller.GetToolbarArea().isHidden())
            usable += "toolbar ";
        return usable + GetButtons();
    }
    /// The last one on the page.
    QLineEdit& GetEntry() const { return *m_controller.GetActiveView()->findChildren<QLineEdit*>().back(); }
};

} // namespace

TEST_F(OnlineEditModelTests, TellsTheCoreWhatTheUserDoes)
{
    EXPECT_THAT(Raise(CTextDataSetEvent(OnlineField, u"NEW", true)),
                ElementsAre("12=NEW", "session 13", "session 12", "read 12"));
    EXPECT_THAT(Raise(CTextDataSetEvent(OnlineField, u"WRONG", false)), IsEmpty());
    EXPECT_THAT(Raise(CComboBoxSetEvent(OnlineField, {u"Five", u"5"}, 1)),
                ElementsAre("12=5", "session 13", "session 12", "read 12"));
    EXPECT_THAT(Raise(CComboBoxSetEvent(OnlineField, {}, -1)), IsEmpty());
    EXPECT_THAT(Raise(CBitEnumSetEvent(OnlineField, 0x80000000, true)), Contains("12=2147483648"));
    EXPECT_THAT(Raise(CTextDataSetEvent(StoredField, u"a'<&\"", true)),
                ElementsAre("session 15", HasSubstr("newValue=\"a'&lt;&amp;&quot;\""), "session 12", "read 12"));
    EXPECT_THAT(Press(11), ElementsAre("PrintRequest=3"));
    EXPECT_THAT(Press(12), ElementsAre("session 12", "read 12"));
}

TEST_F(OnlineEditModelTests, RefusedValueIsNotReadOver)
{
    m_core->refusal = u"too long";
    CTextDataSetEvent event(OnlineField, u"NEW", true);
    m_controller.HandleEvent(event);
    EXPECT_EQ(event.GetErrorText(), u"too long");
    EXPECT_THAT(m_core->TakeCalls(), ElementsAre("12=NEW"));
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
             Press(300);
             m_core->viewData = MakeData(u"modified='0'");
         },
         UpdateCode::WritingFinished, u""},
        {"method", [this] { Press(5, u"Calibrate"); }, UpdateCode::MethodFinished, u""},
        {"edit action",
         [this] {
             m_core->startedEditActions = {EditSessionAction::RunPostEditActions};
             Raise(CTextDataSetEvent(OnlineField, u"NEW", true));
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

TEST_F(OnlineEditModelTests, AsksBeforeThePageIsLeftWithChanges)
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
        {u"modified='1'", Yes, true, "session 2"},
        {u"modified='1'", No, true, "session 3"},
        {u"modified='1'", Cancel, false, ""},
        {u"modified='1' semanticError='wrong'", Ok, true, "session 3"},
        {u"modified='1' semanticError='wrong'", Cancel, false, ""},
    };
    for (const auto& [state, answer, mayLeave, call] : cases) {
        m_controller.ActivateView(7);
        m_core->viewData = MakeData(state);
        Raise(CTextDataSetEvent(OnlineField, u"NEW", true));
        m_core->answer = answer;
        CViewChangingEvent event(7, 8);
        m_controller.HandleEvent(event);
        EXPECT_EQ(event.isChangeAllowed, mayLeave);
        const std::vector<std::string> calls = m_core->TakeCalls();
        EXPECT_THAT(calls, Contains(StartsWith("CUSTOM_VIEW_CHANGE")));
        EXPECT_TRUE(call.empty() ? !Matches(Contains(StartsWith("session")))(calls) : Matches(Contains(call))(calls));
        Notify(UpdateCode::WritingFinished);
    }
}

TEST_F(OnlineEditModelTests, ShowsTheNewsOfItsPageOnly)
{
    m_core->viewData = u"<ControlData tag='12' value='NEWS'/>";
    Notify(UpdateCode::ValueInvalidated, u"13");
    EXPECT_EQ(GetEntry().text(), "OLD");
    Notify(UpdateCode::ValueInvalidated, u"12");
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
    Notify(UpdateCode::ValueChanged);
    ProcessEvents();
    EXPECT_FALSE(former);
    EXPECT_EQ(GetEntry().text(), "HALF");
    EXPECT_TRUE(GetEntry().hasFocus());
    EXPECT_THAT(m_core->TakeCalls(), Not(Contains(StartsWith("12="))));
    QTest::keyClick(&GetEntry(), Qt::Key_Return);
    EXPECT_THAT(m_core->TakeCalls(), Contains("12=HALF"));
}

TEST_F(OnlineEditModelTests, BrokenDocumentsLeaveThePageAsItIs)
{
    const auto* const view = m_controller.GetActiveView();
    m_core->layout = u"<L";
    m_core->viewLayouts[7] = u"";
    m_core->viewData = u"<ViewData>";
    for (const UpdateCode code : {UpdateCode::LayoutChanged, UpdateCode::ValueChanged, UpdateCode::StatusChanged})
        Notify(code, u"<");
    EXPECT_EQ(m_controller.GetActiveView(), view);
    EXPECT_EQ(GetEntry().text(), "OLD");
}

TEST_F(OnlineEditModelTests, LostDeviceIsAskedForWhenTheUserNeedsIt)
{
    Notify(UpdateCode::StatusChanged, u"<DTMInfo state='Aborted'/>");
    EXPECT_TRUE(GetEntry().isReadOnly());
    m_core->TakeCalls();
    // Not again and again: the last attempt was a moment ago.
    EXPECT_THAT(Press(12), Not(Contains("session 0")));
}
