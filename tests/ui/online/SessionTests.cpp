#include "interfaces/DTMBaseServices.h"
#include "interfaces/ParameterAccess.h"
#include "interfaces/ui/PropertyNames.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "positioner/ParameterIds.h"
#include "tests/ui/DriverFixture.h"

#include <QCheckBox>
#include <QLineEdit>
#include <fstream>
#include <gmock/gmock.h>
#include <sstream>

using namespace testing;

namespace {

class OnlineSessionTests : public DriverFixture
{
protected:
    bool HasText(const char* text) const { return m_window->HasText(text); }
    void Enter(const char* label, const char* text) const
    {
        auto& field = m_window->FindField<QLineEdit>(label);
        field.setFocus();
        field.selectAll();
        QTest::keyClicks(&field, text);
        QTest::keyClick(&field, Qt::Key_Return);
        Window::Settle();
    }
    QString GetField(const char* label) const { return m_window->FindField<QLineEdit>(label).text().trimmed(); }
    /// Returns whether the navigation can be used.
    bool IsUsable() const { return m_window->GetNavigation().isEnabled(); }
    double GetLimit() { return m_device.GetMemory().GetNumber(ParameterIds::vDevDiagParm11); }

    std::string RunProcedure(const char* button, const char* answer)
    {
        m_window->Click(button);
        EXPECT_FALSE(IsUsable());
        return AnswerPages(answer);
    }
    /// Presses the same button on each page of a device method. Returns the texts of the pages.
    std::string AnswerPages(const char* answer)
    {
        const FastClock::Hurry hurry(m_clock, 100);
        std::string texts;
        while (!IsUsable()) {
            const auto isAsking = [&] {
                try {
                    return m_window->FindButton(answer).isEnabled();
                } catch (const std::runtime_error&) {
                    return false;
                }
            };
            if (!WaitFor([&] { return IsUsable() || isAsking(); }))
                throw std::runtime_error("The procedure doesn't go on after: " + texts);
            for (const auto* label : m_window->GetWidget().findChildren<QLabel*>()) {
                if (label->isVisible())
                    texts += label->text().toStdString() + "\n";
            }
            if (!IsUsable())
                QTest::mouseClick(&m_window->FindButton(answer), Qt::LeftButton);
        }
        return texts;
    }

    std::unique_ptr<Window> m_window = OpenOnlineWindow();
};

} // namespace

TEST_F(OnlineSessionTests, EngineerChangesALimitInTheDevice)
{
    m_window->OpenPage("Cycle count");
    Enter("Cycle count: limit", "5000");
    EXPECT_NE(GetLimit(), 5000);
    m_window->Click("Apply");
    EXPECT_TRUE(WaitFor([this] { return GetLimit() == 5000 && IsUsable(); }));
    EXPECT_FALSE(m_window->FindButton("Apply").isEnabled());
    EXPECT_EQ(GetField("Cycle count: limit"), "5000");

    // A wrong value stays in its field with the reason, and can't be applied.
    Enter("Cycle count: limit", "99999999999");
    EXPECT_FALSE(m_window->FindButton("Apply").isEnabled());
    EXPECT_EQ(GetLimit(), 5000);

    // The window closes at once, but the confirmed changes still reach the device.
    Enter("Cycle count: limit", "6000");
    m_window->Click("OK");
    EXPECT_THAT(m_frame->calls, Contains(HasSubstr("CloseActiveXControlRequest")));
    EXPECT_TRUE(m_window->Close());
    EXPECT_TRUE(WaitFor([this] { return GetLimit() == 6000; }));
}

TEST_F(OnlineSessionTests, EngineerRunsProceduresOfTheDevice)
{
    m_window->OpenPage("Cycle count");
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 777);
    RunProcedure("Read counters", "OK");
    EXPECT_TRUE(WaitFor([this] { return GetField("Cycle count: limit") == "777"; }));

    m_window->OpenPage("Automatic calibration");
    EXPECT_THAT(RunProcedure("Start automatic calibration 1", "OK"), HasSubstr("Calibration Completed"));
    EXPECT_THAT(RunProcedure("Start automatic calibration 2", "Cancel"), Not(HasSubstr("Calibration Completed")));
    EXPECT_FALSE(m_window->FindButton("Apply").isEnabled());
}

TEST_F(OnlineSessionTests, WindowDeletedWithoutAskingLeavesNothingBehind)
{
    const auto isOffered = [this] {
        return std::ranges::any_of(m_instance->GetFunctions(), [](const DeviceFunction& function) {
            return function.id == OnlineFunction && function.isEnabled;
        });
    };
    m_window->OpenPage("Automatic calibration");
    m_window->Click("Start automatic calibration 1");
    EXPECT_TRUE(WaitFor([this] { return HasText("Press OK to start"); }));
    EXPECT_FALSE(isOffered());
    m_window->Abandon();
    EXPECT_TRUE(WaitFor(isOffered));

    m_window = std::make_unique<Window>(*m_instance, OnlineFunction);
    m_window->OpenPage("Cycle count");
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 777);
    RunProcedure("Read counters", "OK");
    EXPECT_TRUE(WaitFor([this] { return GetField("Cycle count: limit") == "777"; }));
}

// The procedure of the former window ends only with the next answer of the device.
TEST_F(OnlineSessionTests, ProcedureOfANewWindowShowsItsPages)
{
    const auto isAsking = [this] { return HasText("Press OK to start"); };
    m_window->OpenPage("Operation count");
    m_window->Click("Reset operation count");
    EXPECT_TRUE(WaitFor(isAsking));
    QTest::mouseClick(&m_window->FindButton("OK"), Qt::LeftButton);
    EXPECT_TRUE(WaitFor([&] { return !isAsking() && m_window->FindButton("OK").isEnabled(); }));
    m_channel->TakeCalls();
    m_channel->SetReactions({HartChannel::Reaction::HoldAnswer});
    QTest::mouseClick(&m_window->FindButton("OK"), Qt::LeftButton);
    EXPECT_TRUE(WaitFor([this] { return !m_channel->TakeCalls().empty(); }));
    m_window->Abandon();

    m_window = std::make_unique<Window>(*m_instance, OnlineFunction);
    m_window->OpenPage("Operation count");
    QTest::mouseClick(&m_window->FindButton("Read counters"), Qt::LeftButton);
    EXPECT_FALSE(IsUsable());
    m_channel->SendHeldAnswers();
    EXPECT_TRUE(WaitFor([&] { return isAsking() || IsUsable(); }));
    EXPECT_TRUE(isAsking());
    AnswerPages("Cancel");
}

TEST_F(OnlineSessionTests, WindowGoesOnWhenTheLineIsBack)
{
    const auto showsLimit = [this](double limit) {
        return WaitFor([&] { return IsUsable() && GetField("Cycle count: limit").toDouble() == limit; });
    };
    const auto isMessage = AnyOf(StartsWith("OnErrorMessage"), StartsWith("UserDialog"));
    // Some channels notice that the device is gone. Others only report that there was no answer.
    for (const std::deque<HartChannel::Reaction>& reactions :
         {std::deque{HartChannel::Reaction::AbortConnection}, {}}) {
        SCOPED_TRACE(reactions.size());
        m_frame->TakeCalls();
        m_channel->SetPluggedIn(false);
        m_channel->SetReactions(reactions);
        m_window->OpenPage("Process values");
        EXPECT_TRUE(WaitFor([&] { return Matches(Contains(isMessage))(m_frame->calls); }));
        // The window tries again by itself, but doesn't disturb the user.
        m_channel->TakeCalls();
        bool hasTriedAgain = false;
        EXPECT_TRUE(WaitFor(
            [&] { return hasTriedAgain |= Matches(Contains(StartsWith("ConnectRequest")))(m_channel->TakeCalls()); }));
        Window::Settle();
        EXPECT_THAT(m_frame->calls, Contains(isMessage).Times(1));
        EXPECT_TRUE(IsUsable());

        m_channel->SetPluggedIn(true);
        m_window->OpenPage("Cycle count");
        const double limit = GetLimit() + 1;
        m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, limit);
        EXPECT_TRUE(showsLimit(limit));
    }
    m_frame->TakeCalls();
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 888);
    EXPECT_TRUE(m_instance->Disconnect() && m_instance->Connect(m_channel.Get()));
    EXPECT_TRUE(showsLimit(888));
    EXPECT_THAT(m_frame->calls, Not(Contains(isMessage)));
}

TEST_F(OnlineSessionTests, HealthIconShowsOnlyWhatTheValveTellsNow)
{
    const auto isIconRed = [this] {
        return std::ranges::any_of(m_window->GetWidget().findChildren<QWidget*>(), [](QWidget* widget) {
            const bool isIcon = widget->isVisible() && widget->size() == QSize(64, 64) && widget->children().empty();
            const QColor colour = isIcon ? widget->grab().toImage().pixelColor(32, 10) : QColor(Qt::white);
            return colour.red() > 2 * colour.green();
        });
    };
    m_device.GetFaults().hasMalfunction = true;
    m_window->OpenPage("Process values");
    ASSERT_TRUE(WaitFor(isIconRed));

    constexpr std::uint8_t busy = 32;
    const std::pair<const char*, std::function<void(bool)>> cases[] = {
        {"busy",
         [this](bool isSilent) {
             for (const int command : {9, 48})
                 m_device.RefuseCommand(command, busy, isSilent ? 1'000'000 : 0);
         }},
        {"unplugged", [this](bool isSilent) { m_channel->SetPluggedIn(!isSilent); }},
    };
    for (const auto& [name, silence] : cases) {
        silence(true);
        m_window->OpenPage("Cycle count");
        m_window->OpenPage("Process values"); // reads all its values
        EXPECT_TRUE(WaitFor([&] { return !isIconRed(); })) << name;
        silence(false);
        EXPECT_TRUE(WaitFor(isIconRed)) << name;
    }
}

TEST_F(OnlineSessionTests, ValueThatNobodyHasReadOrEnteredIsNotWritten)
{
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 777);
    VariantBool isAccepted = VARIANT_FALSE;
    m_instance->Get<IParameterAccess>()->RequestParameterWrite(
        DataSetCode::Online, u"TEST", ParameterIds::vDevDiagParm11, VARIANT_FALSE, &isAccepted);
    Window::Settle();
    EXPECT_EQ(GetLimit(), 777);
}

TEST_F(OnlineSessionTests, ChangesForOneValveAreNotWrittenToTheNext)
{
    const double limit = GetLimit();
    m_window->OpenPage("Cycle count");
    Enter("Cycle count: limit", "5000");
    m_frame->TakeCalls();
    bool isExchanged = false;
    const auto exchange = [&] {
        m_channel->LoseAnswer();
        m_device.GetMemory().SetNumber(ParameterIds::device_id, 0x112233);
        isExchanged = true;
    };
    m_line.After([](std::int32_t) { return true; }, exchange);
    VariantBool isAccepted = VARIANT_FALSE;
    m_instance->Get<IParameterAccess>()->RequestParameterRead(DataSetCode::Online, u"TEST", ParameterIds::vTemp,
                                                              VARIANT_FALSE, &isAccepted);
    EXPECT_TRUE(WaitFor([&] { return isExchanged; }));
    QTest::mouseClick(&m_window->FindButton("Apply"), Qt::LeftButton);
    const auto hasHeard = [this] {
        return Matches(Contains(HasSubstr("Another device answers than before")))(m_frame->calls);
    };
    EXPECT_TRUE(WaitFor([&] { return hasHeard() && IsUsable(); }));
    EXPECT_EQ(GetLimit(), limit);
}

TEST_F(OnlineSessionTests, SingleValueForOneValveIsNotWrittenToTheNext)
{
    const double limit = GetLimit();
    const auto core = m_instance->Get<IParameterAccess>();
    Text refusal;
    EXPECT_EQ(core->SetParameterValue(DataSetCode::Online, ParameterIds::vDevDiagParm11, u"5000", &refusal), S_OK);
    VariantBool isAccepted = VARIANT_FALSE;
    m_instance->Get<IDTMBaseServices>()->SetProperty(Ui::Property::SynchronizeParameter, ParameterIds::vDevDiagParm11,
                                                     &isAccepted);
    m_device.GetMemory().SetNumber(ParameterIds::device_id, 0x112233);
    m_frame->TakeCalls();
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection}); // of the read
    const Text requester = u"TEST";
    core->RequestParameterRead(DataSetCode::Online, requester, ParameterIds::vTemp, VARIANT_FALSE, &isAccepted);
    core->RequestParameterWrite(DataSetCode::Online, requester, ParameterIds::vDevDiagParm11, VARIANT_FALSE,
                                &isAccepted);
    EXPECT_EQ(isAccepted, VARIANT_TRUE);
    std::vector<std::string> calls;
    const auto hasHeard = [&] {
        std::ranges::move(m_frame->TakeCalls(), std::back_inserter(calls));
        return Matches(Contains(HasSubstr("Another device answers than before")))(calls);
    };
    EXPECT_TRUE(WaitFor(hasHeard));
    Window::Settle();
    EXPECT_EQ(GetLimit(), limit);
}

TEST_F(OnlineSessionTests, EngineerPrintsWhatTheDeviceHasRecorded)
{
    std::string report;
    TestMachine().onRunProgram = [&](const auto& run) {
        std::ostringstream content;
        content << std::ifstream(NativePath(run.arguments[0])).rdbuf();
        report = content.str();
        std::ofstream(NativePath(run.arguments[1])) << "report";
        return 0;
    };
    struct
    {
        const char* page;
        const char* refresh;
        const char* printed;
    } const cases[] = {
        {"Travel histogram", "Refresh Histogram", ".png"},
        {"Error log", "Refresh Event Log", "Function [Auto Calibration] started."},
        {"Recorded tests", "Refresh Event Log", "Passed"},
    };
    for (const auto& [page, refresh, printed] : cases) {
        m_window->OpenPage(page);
        ASSERT_TRUE(WaitFor([&] { return m_window->FindButton(refresh).isEnabled(); })) << page;
        m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
        report.clear();
        m_window->Click("Print PDF Report");
        EXPECT_THAT(report, HasSubstr(printed)) << page;
    }
    TestMachine().onRunProgram = nullptr;
}

TEST_F(OnlineSessionTests, HistogramIsThatOfTheValveOrNone)
{
    const auto fill = [this](int count) {
        for (int i = 0; i < 10; ++i)
            m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm20 + i, i == 0 ? count : 1'000'000);
    };
    const auto shows = [this](const char* share) {
        return WaitFor([&] {
            return m_window->FindButton("Refresh Histogram").isEnabled() && GetField("Travel 0 to 10 %") == share;
        });
    };
    fill(1'000'000);
    m_window->OpenPage("Travel histogram");
    EXPECT_TRUE(shows("10.0"));

    // Whatever refreshes the page must not turn a missing value into a real one.
    m_device.RefuseCommand(150, 6, 1000);
    m_window->Click("Refresh Histogram");
    EXPECT_TRUE(shows(""));
    m_window->OpenPage("Cycle count");
    m_window->OpenPage("Travel histogram");
    EXPECT_TRUE(shows(""));

    m_device.RefuseCommand(150, 0, 0);
    m_window->Click("Refresh Histogram");
    EXPECT_TRUE(shows("10.0"));
    fill(0);
    m_device.GetMemory().SetNumber(ParameterIds::device_id, 0x112233);
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection});
    VariantBool isAccepted = VARIANT_FALSE;
    m_instance->Get<IParameterAccess>()->RequestParameterRead(DataSetCode::Online, u"TEST", ParameterIds::vTemp,
                                                              VARIANT_FALSE, &isAccepted);
    EXPECT_TRUE(shows("0.0"));
}

TEST_F(OnlineSessionTests, NothingHangsWhateverEndsAtAnyMoment)
{
    using Action = std::function<void()>;
    const std::pair<const char*, std::function<void(const Action& end)>> moments[] = {
        {"idle", [](const Action& end) { end(); }},
        {"refresh",
         [this](const Action& end) {
             m_window->OpenPage("Process values");
             end();
         }},
        {"procedure",
         [this](const Action& end) {
             m_window->OpenPage("Cycle count");
             m_window->Click("Read counters");
             end();
         }},
        {"apply",
         [this](const Action& end) {
             m_window->OpenPage("Cycle count");
             Enter("Cycle count: limit", "4000");
             QTest::mouseClick(&m_window->FindButton("Apply"), Qt::LeftButton);
             end();
         }},
        {"question",
         [this](const Action& end) {
             m_window->OpenPage("Cycle count");
             Enter("Cycle count: limit", "3000");
             m_frame->reactions["UserDialog"] = [&] {
                 m_frame->reactions.erase("UserDialog");
                 end();
             };
             m_window->OpenPage("Accumulated travel");
         }},
    };
    struct End
    {
        const char* name;
        Action end;
        Action goOn;
    };
    const End ends[] = {
        {"window deleted", [this] { m_window->GetWidget().deleteLater(); }, [] {}},
        {"instance released", [this] { EXPECT_TRUE(m_instance->Release()); },
         [this] {
             StartInstance();
             EXPECT_TRUE(m_instance->Connect(m_channel.Get()));
         }},
        {"line lost", [this] { m_channel->SetPluggedIn(false); },
         [this] {
             const auto isAsking = [this] { return HasText("Press OK to start"); };
             EXPECT_TRUE(WaitFor([&] { return IsUsable() || isAsking(); }));
             if (isAsking())
                 AnswerPages("Cancel");
             m_channel->SetPluggedIn(true);
         }},
    };
    for (const auto& [endName, end, goOn] : ends) {
        for (const auto& [momentName, reach] : moments) {
            SCOPED_TRACE(std::string(endName) + " during " + momentName);
            reach(end);
            Window::Settle();
            goOn();
            EXPECT_TRUE(m_window->Close());
            m_window = std::make_unique<Window>(*m_instance, OnlineFunction);
        }
    }
}

TEST_F(OnlineSessionTests, UserHearsWhyRecordsAreMissing)
{
    const std::tuple<const char*, int, const char*> cases[] = {{"Travel histogram", 150, "Refresh Histogram"},
                                                               {"Error log", 168, "Refresh Event Log"},
                                                               {"Recorded tests", 145, "Refresh Event Log"}};
    constexpr std::uint8_t accessRestricted = 16;
    for (const auto& [page, command, refresh] : cases) {
        m_frame->TakeCalls();
        m_device.RefuseCommand(command, accessRestricted, 1000);
        m_window->OpenPage(page);
        ASSERT_TRUE(WaitFor([&] { return m_window->FindButton(refresh).isEnabled(); }));
        EXPECT_THAT(m_frame->TakeCalls(), ElementsAre(StartsWith("OnErrorMessage"))) << page;
        m_device.RefuseCommand(command, 0, 0);

        bool isReadAgain = false;
        m_line.After(command, [&] { isReadAgain = true; });
        m_window->OpenPage("Cycle count");
        m_window->OpenPage(page);
        ASSERT_TRUE(WaitFor([&] { return isReadAgain; })) << page;
    }
}

// The tool closes, and the user stays in the tab where he writes. The hidden field may be the button of a calibration.
TEST_F(OnlineSessionTests, HiddenWindowThatStaysOpenTakesNoKeys)
{
    m_window->OpenPage("Cycle count");
    Enter("Cycle count: limit", "4711");
    QWidget& window = m_window->GetWidget();
    QLineEdit other(window.window());
    other.show();
    window.hide();
    other.setFocus();
    m_frame->pressedButtons = {Fdt::DefaultButton::Cancel, Fdt::DefaultButton::No};
    EXPECT_FALSE(m_window->Close());
    EXPECT_EQ(other.window()->focusWidget(), &other);
    window.show();
}

// The device would report an alarm that the user has never chosen.
TEST_F(OnlineSessionTests, SpaceBarPressedTwiceChangesNothingOnTheNextPage)
{
    // Another page has the same name.
    QTreeWidget& tree = m_window->GetNavigation();
    tree.setCurrentItem(tree.findItems("Field device status", Qt::MatchExactly | Qt::MatchRecursive).back());
    Window::Settle();
    m_window->Click("Simulate field device status");
    const auto press = [](Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); };
    press(Qt::Key_Tab);
    press(Qt::Key_Space);
    const auto findBits = [this] {
        auto bits = m_window->GetWidget().findChildren<QCheckBox*>();
        bits.removeIf([](const QCheckBox* bit) { return !bit->isVisible() || !bit->isEnabled(); });
        return bits;
    };
    ASSERT_TRUE(WaitFor([&] { return !findBits().empty(); }));
    press(Qt::Key_Space);
    for (const QCheckBox* const bit : findBits())
        EXPECT_FALSE(bit->isChecked()) << bit->text().toStdString();
    AnswerPages("Cancel");
}
