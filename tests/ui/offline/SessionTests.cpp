#include "frame/UserInterface.h"
#include "interfaces/DTMBaseServices.h"
#include "interfaces/fdt/DtmParameter.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/com/Stream.h"
#include "platform/text/Utf8.h"
#include "tests/ui/DriverFixture.h"

#include <QDateEdit>
#include <QLineEdit>
#include <gmock/gmock.h>

using namespace testing;

namespace {

class OfflineSessionTests : public DriverFixture
{
protected:
    static void Type(Window& window, const char* label, const char* text)
    {
        auto& field = window.FindField<QLineEdit>(label);
        field.setFocus();
        field.selectAll();
        QTest::keyClicks(&field, text);
    }

    /// Returns the stored value, as other users of the instance see it.
    static std::string GetMessage(const Instance& instance)
    {
        const UserInterface pages(instance, OfflineFunction);
        for (const PageLine& line : pages.GetPage(pages.FindPages(u"Identification").at(0).viewId)) {
            if (line.label == u"Message")
                return ToUtf8(line.value);
        }
        return "none";
    }

    QString GetShownMessage(const Window& window) const { return window.FindField<QLineEdit>("Message").text(); }
    /// Types the message and leaves the field.
    void Enter(Window& window, const char* message)
    {
        Type(window, "Message", message);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        Window::Settle();
    }
    Variant GetProperty(std::u16string_view name) const
    {
        Variant value;
        m_instance->Get<IDTMBaseServices>()->GetProperty(name, &value);
        return value;
    }
    /// Begins a transfer with a device that stops to answer after so many requests.
    void BeginSlowly(bool (Instance::*transfer)(), std::size_t answerCount)
    {
        std::deque reactions(answerCount, HartChannel::Reaction::Answer);
        reactions.push_back(HartChannel::Reaction::HoldAnswer);
        m_channel->SetReactions(reactions);
        m_channel->TakeCalls();
        ASSERT_TRUE((*m_instance.*transfer)());
        std::size_t count = 0;
        EXPECT_TRUE(WaitFor([&] { return (count += m_channel->TakeCalls().size()) > answerCount; }));
    }
    void EndTransfer()
    {
        m_channel->SendHeldAnswers();
        EXPECT_TRUE(WaitFor([this] { return GetProperty(Ui::Property::IsDeviceBusy) == Variant(Text(u"0")); }));
        Window::Settle();
    }

    std::vector<std::string> TakeQuestions()
    {
        std::vector<std::string> questions;
        for (const std::string& call : m_frame->TakeCalls()) {
            if (call.starts_with("UserDialog"))
                questions.push_back(call);
        }
        return questions;
    }
};

} // namespace

TEST_F(OfflineSessionTests, EngineerChangesTheStoredParameters)
{
    auto window = std::make_unique<Window>(*m_instance, OfflineFunction);
    EXPECT_FALSE(window->FindButton("Apply").isEnabled());
    Type(*window, "Message", "FIRST");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    Window::Settle();
    EXPECT_TRUE(window->FindButton("Apply").isEnabled());
    window->Click("Apply");
    EXPECT_FALSE(window->FindButton("Apply").isEnabled());

    // When the frame closes the window, the typed text counts, too.
    Type(*window, "Message", "SECOND");
    TakeQuestions();
    m_frame->pressedButtons = {Fdt::DefaultButton::Cancel, Fdt::DefaultButton::Yes};
    EXPECT_FALSE(window->Close());
    EXPECT_EQ(QApplication::focusWidget(), &window->FindField<QLineEdit>("Message"));
    EXPECT_TRUE(window->Close());
    EXPECT_THAT(TakeQuestions(), SizeIs(2));
    window.reset();
    EXPECT_EQ(GetMessage(*m_instance), "SECOND");

    const auto file = CreateMemoryStream();
    ASSERT_TRUE(m_instance->Save(*file.Get()));
    file->Seek(0, IStream::Origin::Start, nullptr);
    const auto loaded = CreateInstance(u"LOADED");
    ASSERT_TRUE(loaded->Load(*file.Get()) && loaded->Configure());
    EXPECT_EQ(GetMessage(*loaded), "SECOND");
}

TEST_F(OfflineSessionTests, RefusedValueStaysWithTheReason)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "VALID");
    auto& date = window.FindField<QDateEdit>("Date");
    date.setFocus();
    Window::Settle();
    ASSERT_TRUE(window.FindButton("OK").isEnabled());
    QTest::keyClicks(&date, "1800-05-06");
    window.Click("OK");
    EXPECT_THAT(m_frame->calls, Not(Contains(HasSubstr("CloseActiveXControlRequest"))));
    EXPECT_EQ(date.date(), QDate(1800, 5, 6));
    // The next keys must not change another field.
    QTest::keyClicks(QApplication::focusWidget(), "X\r");
    EXPECT_NE(window.FindField<QLineEdit>("Tag").text(), "X");
    EXPECT_EQ(window.frameClicks, 0);
    EXPECT_FALSE(window.FindButton("Apply").isEnabled());
    const auto icons = date.parentWidget()->findChildren<QLabel*>();
    EXPECT_THAT(icons, Contains(ResultOf([](QLabel* icon) { return icon->toolTip().toStdString(); },
                                         HasSubstr("from 1900 to 2155"))));

    // Closing the window asks first.
    TakeQuestions();
    m_frame->pressedButtons = {Fdt::DefaultButton::Cancel, Fdt::DefaultButton::Ok};
    EXPECT_FALSE(window.Close());
    EXPECT_TRUE(window.Close());
    EXPECT_THAT(TakeQuestions(), SizeIs(2));
}

TEST_F(OfflineSessionTests, TabKeyLeadsFromAnEntryToTheButtonThatItEnables)
{
    Window window(*m_instance, OfflineFunction);
    const auto type = [&](QDateEdit::Section section, const char* text) {
        auto& date = window.FindField<QDateEdit>("Date");
        date.setFocus();
        date.setSelectedSection(section);
        QTest::keyClicks(&date, text);
        QTest::keyClick(&date, Qt::Key_Tab);
        EXPECT_EQ(QApplication::focusWidget(), &window.FindButton("OK"));
    };
    type(QDateEdit::YearSection, "2024-05-06");
    window.Click("Apply");
    ASSERT_FALSE(window.FindButton("OK").isEnabled());
    type(QDateEdit::DaySection, "3"); // a single digit

    auto& date = window.FindField<QDateEdit>("Date");
    date.setFocus(Qt::BacktabFocusReason);
    QTest::keyClicks(&date, "2025-11-12");
    EXPECT_EQ(date.date(), QDate(2025, 11, 12));
}

// "Cancel" follows "OK", and the next key would discard his changes.
TEST_F(OfflineSessionTests, TabKeyAfterARefusedEntryPutsTheUserOnNoOtherButton)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "VALID");
    auto& date = window.FindField<QDateEdit>("Date");
    date.setFocus(Qt::TabFocusReason);
    QTest::keyClicks(&date, "1800-05-06");
    ASSERT_TRUE(window.FindButton("OK").isEnabled());
    QTest::keyClick(&date, Qt::Key_Tab);
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Backtab, Qt::Key_Return}) // He wants to correct it.
        QTest::keyClick(QApplication::focusWidget(), key);
    EXPECT_EQ(QApplication::focusWidget(), &date);
    Window::Settle();
    EXPECT_THAT(m_frame->TakeCalls(), Not(Contains(HasSubstr("CloseActiveXControlRequest"))));
    EXPECT_EQ(GetShownMessage(window), "VALID");
    m_frame->pressedButtons = {Fdt::DefaultButton::Ok};
}

TEST_F(OfflineSessionTests, EnterNeverReachesTheDialogOfTheFrame)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "ONCE");
    const auto press = [&] {
        QWidget* const widget = QApplication::focusWidget();
        QTest::keyPress(widget, Qt::Key_Return);
        for (int repeat = 0; repeat < 3; ++repeat) {
            QKeyEvent release(QEvent::KeyRelease, Qt::Key_Return, {}, {}, true);
            QKeyEvent again(QEvent::KeyPress, Qt::Key_Return, {}, {}, true);
            QApplication::sendEvent(widget, &release);
            QApplication::sendEvent(widget, &again);
        }
        QTest::keyRelease(widget, Qt::Key_Return);
        Window::Settle();
    };
    press();
    press();
    EXPECT_EQ(window.frameClicks, 0);
    ASSERT_TRUE(window.FindButton("Apply").isEnabled());
    window.FindButton("Apply").setFocus(Qt::TabFocusReason);
    press();
    EXPECT_EQ(window.frameClicks, 0);
    EXPECT_EQ(GetMessage(*m_instance), "ONCE");
}

TEST_F(OfflineSessionTests, PageFollowsTheTransfers)
{
    ASSERT_TRUE(m_instance->Connect(m_channel.Get()) && m_instance->Upload());
    Window window(*m_instance, OfflineFunction);
    const auto shows = [&](const char* message) {
        return WaitFor([&] { return window.FindField<QLineEdit>("Message").text() == message; });
    };
    Type(window, "Message", "FOR THE DEVICE");
    ASSERT_FALSE(window.FindButton("Apply").isEnabled());
    window.Click("Apply"); // also enters the text
    ASSERT_TRUE(m_instance->Download());
    EXPECT_TRUE(shows("FOR THE DEVICE"));

    m_device.GetMemory().SetText(DeviceMemory::GetId(u"message"), "CHANGED AT THE DEVICE");
    ASSERT_TRUE(m_instance->Upload());
    EXPECT_TRUE(shows("CHANGED AT THE DEVICE"));
}

TEST_F(OfflineSessionTests, SecondWindowCanOnlyLook)
{
    m_frame->answers["LockDataSet"] = VARIANT_FALSE;
    Window window(*m_instance, OfflineFunction);
    EXPECT_TRUE(window.FindField<QDateEdit>("Date").isReadOnly());
}

TEST_F(OfflineSessionTests, LeftoversOfAClosedWindowAreNotStoredLater)
{
    {
        Window window(*m_instance, OfflineFunction);
        Type(window, "Message", "FORGOTTEN");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        delete &window.GetWidget();
    }
    Window window(*m_instance, OfflineFunction);
    Type(window, "Descriptor", "KEPT");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    Window::Settle();
    window.Click("Apply");
    EXPECT_NE(GetMessage(*m_instance), "FORGOTTEN");
}

TEST_F(OfflineSessionTests, CancelDropsTheChangesAndAsksForTheEnd)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "DROPPED");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    m_frame->TakeCalls();
    window.Click("Cancel");
    EXPECT_THAT(m_frame->WaitForCall("CloseActiveXControlRequest"), HasSubstr("Function2"));
    EXPECT_TRUE(window.Close());
    EXPECT_THAT(TakeQuestions(), IsEmpty());
    EXPECT_NE(GetMessage(*m_instance), "DROPPED");
}

TEST_F(OfflineSessionTests, WindowMayGoWhileTheUserIsAsked)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "ASKED");
    m_frame->reactions["UserDialog"] = [&] { delete &window.GetWidget(); };
    m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
    EXPECT_TRUE(window.Close());
    EXPECT_EQ(GetMessage(*m_instance), "ASKED");
}

TEST_F(OfflineSessionTests, EntriesOutlastTheRestOfATransfer)
{
    ASSERT_TRUE(m_instance->Connect(m_channel.Get()) && m_instance->Upload());
    for (const auto transfer : {&Instance::BeginUpload, &Instance::BeginDownload}) {
        const char* const message = transfer == &Instance::BeginUpload ? "FIRST" : "SECOND";
        {
            Window window(*m_instance, OfflineFunction);
            BeginSlowly(transfer, 2);
            m_instance->CancelTransfer();
            Window::Settle();
            Enter(window, message);
            m_frame->pressedButtons = {Fdt::DefaultButton::Yes, Fdt::DefaultButton::Yes};
            ASSERT_FALSE(window.Close()) << "The changes can't be stored yet.";
            EndTransfer();
            EXPECT_EQ(GetShownMessage(window), message);
        }
        EXPECT_EQ(GetMessage(*m_instance), message);
    }

    BeginSlowly(&Instance::BeginUpload, 2);
    Window window(*m_instance, OfflineFunction); // opened during the transfer
    Enter(window, "MEANWHILE");
    m_channel->SetPluggedIn(false);
    EndTransfer();
    EXPECT_EQ(GetShownMessage(window), "MEANWHILE");
    m_frame->pressedButtons = {Fdt::DefaultButton::No};
}

TEST_F(OfflineSessionTests, GivenUpChangesDontComeBackWithAFailedTransfer)
{
    ASSERT_TRUE(m_instance->Connect(m_channel.Get()) && m_instance->Upload());
    {
        Window window(*m_instance, OfflineFunction);
        Enter(window, "FORGOTTEN");
        BeginSlowly(&Instance::BeginUpload, 2);
    }
    m_channel->SetPluggedIn(false);
    EndTransfer();
    EXPECT_EQ(GetProperty(Ui::Property::HasUnappliedChanges), Variant(false));
}

TEST_F(OfflineSessionTests, ReleasedInstanceLetsItsWindowGo)
{
    Window window(*m_instance, OfflineFunction);
    EXPECT_TRUE(m_instance->Release());
    EXPECT_TRUE(window.Close());
}

TEST_F(OfflineSessionTests, PageFollowsTheTool)
{
    Window window(*m_instance, OfflineFunction);
    Type(window, "Message", "HALF");
    std::string parameters = ToUtf8(m_instance->GetParameters());
    const std::string former = "fdt:tag=\"ZV-Q50\"";
    parameters.replace(parameters.find(former), former.size(), "fdt:tag=\"RENAMED\"");
    VariantBool isDone = VARIANT_FALSE;
    m_instance->Get<IDtmParameter>()->SetParameters({}, FromUtf8(parameters), &isDone);
    EXPECT_TRUE(IsTrue(isDone));
    Window::Settle();
    EXPECT_EQ(window.FindField<QLineEdit>("Tag").text(), "RENAMED");
    EXPECT_EQ(GetShownMessage(window), "HALF") << "the user is still typing";
}
