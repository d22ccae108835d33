#include "interfaces/MethodInteraction.h"
#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/ReadFile.h"
#include "platform/window/Plot.h"
#include "positioner/ParameterIds.h"
#include "tests/ui/DriverFixture.h"

#include <QComboBox>
#include <QLineEdit>
#include <fstream>
#include <gmock/gmock.h>

using namespace testing;
namespace fs = std::filesystem;

namespace {

class CompareSessionTests : public DriverFixture
{
protected:
    CompareSessionTests()
    {
        fs::remove_all(TestMachine().GetFolder(KnownFolder::CommonData));
        EXPECT_TRUE(m_instance->Connect(m_channel.Get()));
        Open();
    }
    ~CompareSessionTests() override
    {
        // Most tests leave a curve that nobody needs.
        m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
    }

    void Open()
    {
        m_window = std::make_unique<Window>(*m_instance, CompareFunction);
        m_window->GetWidget().window()->resize(1240, 860);
        m_window->GetWidget().resize(1240, 860);
        EXPECT_TRUE(WaitForStart());
    }
    bool WaitForStart() const
    {
        return WaitFor([this] { return m_window->FindButton("Start Test").isEnabled(); });
    }
    void Choose(const char* test) const
    {
        auto& list = *m_window->GetWidget().findChild<QComboBox*>();
        list.setCurrentIndex(list.findText(test));
        Q_EMIT list.activated(list.currentIndex());
        Window::Settle();
    }
    void ChooseShortTrace() const
    {
        Choose("Trace Test");
        auto& time = m_window->FindField<QComboBox>("Time per percent");
        time.setFocus();
        QTest::keyClick(&time, Qt::Key_Home);
        QTest::keyClick(&time, Qt::Key_Return);
        Window::Settle();
    }
    void StartTest() const
    {
        QTest::mouseClick(&m_window->FindButton("Start Test"), Qt::LeftButton);
        EXPECT_FALSE(m_window->FindButton("Start Test").isEnabled());
    }
    /// Returns when a running test has drawn a part of its curve. The test goes on at the pace of a real valve while
    /// the returned object exists.
    [[nodiscard]] std::unique_ptr<FastClock::Hurry> AwaitPartOfCurve()
    {
        std::unique_ptr<FastClock::Hurry> pace;
        m_line.After([this](std::int32_t) { return GetCurve(Current).size() > 20; },
                     [&] { pace = std::make_unique<FastClock::Hurry>(m_clock, 1); });
        EXPECT_TRUE(WaitFor([&] { return pace != nullptr; }));
        return pace;
    }
    void RunTest() const
    {
        StartTest();
        const std::size_t seen = m_frame->calls.size();
        EXPECT_TRUE(WaitForStart());
        EXPECT_TRUE(WaitFor([this] { return m_device.IsInService(); }));
        // The frame hears of the end after the window.
        EXPECT_NE(m_frame->WaitForCall("OnFunctionChanged", seen), "");
    }

    void Enter(const char* label, const char* value) const
    {
        auto& field = m_window->FindField<QLineEdit>(label);
        field.setFocus();
        field.selectAll();
        QTest::keyClicks(&field, value);
        QTest::keyClick(&field, Qt::Key_Return);
        Window::Settle();
    }
    std::string GetEntry(const char* label) const
    {
        return m_window->FindField<QLineEdit>(label).text().trimmed().toStdString();
    }

    enum Graph
    {
        Baseline,
        Current,
    };
    const std::vector<QPointF>& GetCurve(Graph graph) const { return GetCurve(*m_window, graph); }
    static const std::vector<QPointF>& GetCurve(const Window& window, Graph graph)
    {
        std::vector<const Plot*> plots;
        for (const QWidget* widget : window.GetWidget().findChildren<QWidget*>()) {
            if (const auto* plot = dynamic_cast<const Plot*>(widget))
                plots.push_back(plot);
        }
        std::ranges::sort(plots, {}, [](const Plot* plot) { return plot->y(); });
        return plots.at(graph)->GetChannel(1).points;
    }

    std::string GetResult() const { return GetEntry("Result"); }

    /// Presses the button, and returns the pages of the report. They are empty when there is none.
    std::string Print()
    {
        std::string report;
        TestMachine().onRunProgram = [&](const FakeHostSystem::ProgramRun& run) {
            report = ReadFile(fs::path(run.arguments.at(0))).value_or("");
            return 1;
        };
        m_frame->TakeCalls();
        m_window->Click("Print PDF Report");
        EXPECT_TRUE(WaitFor([&] { return Matches(Contains(HasSubstr("The report could not")))(m_frame->calls); }));
        TestMachine().onRunProgram = nullptr;
        return report;
    }

    /// Returns the files of the connected valve whose names begin with the text.
    std::vector<fs::path> FindFiles(std::string_view beginning) const
    {
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator(TestMachine().GetFolder(KnownFolder::CommonData))) {
            if (entry.path().filename().string().starts_with(beginning))
                files.push_back(entry.path());
        }
        std::ranges::sort(files);
        return files;
    }

    std::unique_ptr<Window> m_window;
    const FastClock::Hurry m_greaterHurry{m_clock, 50};
};

} // namespace

TEST_F(CompareSessionTests, EngineerComparesAStickingValveWithItsBaseline)
{
    Choose("Baseline PST");
    RunTest();
    EXPECT_THAT(GetResult(), HasSubstr("Passed"));
    const std::vector<QPointF> healthy = GetCurve(Current);
    EXPECT_THAT(healthy, SizeIs(Gt(100)));
    EXPECT_THAT(GetCurve(Baseline), IsEmpty());
    m_window->Click("Save as Baseline Data");
    EXPECT_EQ(GetCurve(Baseline), healthy);

    m_device.GetFaults().stiction = 5;
    Choose("Normal PST");
    EXPECT_THAT(GetCurve(Current), IsEmpty());
    EXPECT_EQ(GetResult(), "") << "It is that of the other test.";
    StartTest();
    auto pace = AwaitPartOfCurve();
    EXPECT_EQ(GetResult(), "") << "It is that of the former test.";
    pace.reset();
    EXPECT_TRUE(WaitForStart());
    const std::string result = GetResult();
    EXPECT_THAT(result, Not(IsEmpty()));
    const std::vector<QPointF> sticking = GetCurve(Current);
    EXPECT_NE(sticking, healthy);
    EXPECT_EQ(GetCurve(Baseline), healthy);
    m_window->Click("Save as Current Data");
    EXPECT_THAT(FindFiles("current_pst_normal"), SizeIs(2));

    m_window.reset();
    Open();
    Choose("Normal PST");
    EXPECT_EQ(GetCurve(Baseline), healthy);
    EXPECT_EQ(GetCurve(Current), sticking);
    EXPECT_EQ(GetResult(), result);

    std::vector<std::uintmax_t> pictures;
    TestMachine().onRunProgram = [&](const FakeHostSystem::ProgramRun& run) {
        std::ofstream(fs::path(run.arguments.at(1))) << "A report";
        for (const auto& file : fs::directory_iterator(fs::path(run.arguments.at(2))))
            pictures.push_back(file.file_size());
        return 0;
    };
    m_window->Click("Print PDF Report");
    EXPECT_TRUE(WaitFor([&] { return Matches(Contains(HasSubstr("The report could not")))(m_frame->calls); }));
    TestMachine().onRunProgram = nullptr;
    EXPECT_THAT(pictures, ElementsAre(Gt(1000), Gt(1000)));
    EXPECT_TRUE(fs::is_empty(TestMachine().GetFolder(KnownFolder::LocalData)));
}

/// The paper must not look like that of a valve that passes.
TEST_F(CompareSessionTests, ReportOfAFailedTestSaysThatItFailed)
{
    m_device.GetFaults().upperStop = 60;
    Choose("Normal PST");
    RunTest();
    EXPECT_THAT(GetResult(), HasSubstr("Time Out"));
    EXPECT_THAT(Print(), AllOf(HasSubstr(GetResult()), HasSubstr(GetEntry("Response time")),
                               HasSubstr(GetEntry("Dead time")), HasSubstr(GetEntry("Operating time"))));
}

/// The channel keeps its connection while the valve is exchanged, and this window asks for nothing.
TEST_F(CompareSessionTests, CurveNeverGetsTheNameOfTheNextValve)
{
    const auto exchangeValve = [this](const char* tag, double id) {
        m_device.GetMemory().SetText(ParameterIds::tag, tag);
        m_device.GetMemory().SetNumber(ParameterIds::device_id, id);
        m_clock.Skip(std::chrono::seconds(30));
    };
    const double id = m_device.GetMemory().GetNumber(ParameterIds::device_id);
    m_device.GetMemory().SetText(ParameterIds::tag, "VALVE-A");
    Choose("Baseline PST");
    RunTest();
    m_window->Click("Save as Baseline Data");
    const std::vector<QPointF> curve = GetCurve(Baseline);
    EXPECT_THAT(curve, Not(IsEmpty()));

    exchangeValve("VALVE-B", 0x112233);
    EXPECT_TRUE(m_instance->Upload()); // The tool reads the next valve.
    EXPECT_TRUE(WaitFor([this] { return GetCurve(Baseline).empty(); }));
    EXPECT_TRUE(WaitForStart());
    EXPECT_EQ(GetResult(), "");
    EXPECT_THAT(Print(), HasSubstr("VALVE-B"));
    RunTest();
    m_window->Click("Save as Baseline Data");

    exchangeValve("VALVE-A", id);
    EXPECT_EQ(Print(), "");
    EXPECT_TRUE(WaitFor([&] { return GetCurve(Baseline) == curve; }));
}

TEST_F(CompareSessionTests, TestFollowsItsParameters)
{
    Enter("Hold time", "2");
    RunTest();
    EXPECT_EQ(GetEntry("Hold time"), "2.0");
    EXPECT_THAT(GetCurve(Current), SizeIs(3 * 20));
}

/// The valve would travel further than the user wants.
TEST_F(CompareSessionTests, RefusedSettingsHoldTheStart)
{
    Choose("Trace Test");
    Enter("Start position", "80");
    Enter("End position", "20");
    const auto expectRefusal = [this](const Matcher<std::string>& message) {
        m_frame->TakeCalls();
        m_window->Click("Start Test");
        EXPECT_TRUE(m_window->FindButton("Start Test").isEnabled());
        EXPECT_THAT(m_frame->TakeCalls(), Contains(message));
    };
    expectRefusal(AllOf(HasSubstr("Start position: Enter a value from 0 to 40"),
                        HasSubstr("End position: Enter a value from 50 to 100")));
    EXPECT_EQ(GetEntry("Start position"), "80");
    EXPECT_EQ(GetEntry("End position"), "20");

    // The entry stays wrong when the line has been gone.
    Enter("Start position", "30");
    EXPECT_TRUE(m_instance->Disconnect());
    EXPECT_TRUE(WaitFor([this] { return !m_window->FindButton("Start Test").isEnabled(); }));
    EXPECT_TRUE(m_instance->Connect(m_channel.Get()));
    EXPECT_TRUE(WaitForStart());
    expectRefusal(AllOf(HasSubstr("End position"), Not(HasSubstr("Start position"))));

    Enter("End position", "60");
    StartTest();
    EXPECT_TRUE(WaitFor([this] { return GetCurve(Current).size() > 150; }));
    EXPECT_THAT(GetCurve(Current), Each(Property(&QPointF::y, AllOf(Gt(25), Lt(65)))));
}

TEST_F(CompareSessionTests, EveryEndOfATestLeavesTheWindowUsable)
{
    const struct
    {
        const char* reason;
        std::function<void()> prepare;
        std::function<void()> interfere;
    } cases[] = {
        {"the user doesn't confirm it", [this] { m_frame->pressedButtons = {Fdt::DefaultButton::Cancel}; }, {}},
        {"the device refuses", [this] { m_device.GetFaults().refusesTests = true; }, {}},
        {"the connection ends", {}, [this] { m_channel->SetReactions({HartChannel::Reaction::AbortConnection}); }},
    };
    Choose("Baseline PST");
    for (const auto& [reason, prepare, interfere] : cases) {
        SCOPED_TRACE(reason);
        if (prepare)
            prepare();
        StartTest();
        if (interfere) {
            const auto pace = AwaitPartOfCurve();
            interfere();
        }
        EXPECT_TRUE(WaitForStart());
        EXPECT_TRUE(m_window->FindButton("Print PDF Report").isEnabled());
        m_device.GetFaults() = {};
    }
}

TEST_F(CompareSessionTests, ValveReturnsAfterACableSlip)
{
    const Window onlineWindow(*m_instance, OnlineFunction);
    EXPECT_TRUE(WaitForStart());
    Choose("Normal PST");
    StartTest();
    auto pace = AwaitPartOfCurve();
    EXPECT_FALSE(m_device.IsInService());
    m_frame->TakeCalls();
    m_channel->SetPluggedIn(false);
    pace.reset();
    const auto isMessage = AnyOf(StartsWith("OnErrorMessage"), StartsWith("UserDialog"));
    EXPECT_TRUE(WaitFor([&] { return Matches(Contains(isMessage))(m_frame->calls); }));
    m_channel->SetPluggedIn(true);

    EXPECT_TRUE(WaitFor([this] { return m_device.IsInService(); }));
    EXPECT_TRUE(WaitForStart());
    EXPECT_THAT(m_frame->calls, Contains(isMessage).Times(1));
    EXPECT_THAT(Print(), HasSubstr("not read")) << "An empty result could be taken for a good one.";
}

TEST_F(CompareSessionTests, WindowThatOpensWithoutItsValveCanBeUsedLater)
{
    const std::int32_t typeId = DeviceMemory::GetId(u"device_type");
    const double type = m_device.GetMemory().GetNumber(typeId);
    const struct
    {
        const char* reason;
        std::function<void()> start;
        std::function<void()> end;
    } cases[] = {
        {"the line was dead", [this] { m_channel->SetPluggedIn(false); }, [this] { m_channel->SetPluggedIn(true); }},
        {"there was another device", [&] { m_device.GetMemory().SetNumber(typeId, 12); },
         [&] { m_device.GetMemory().SetNumber(typeId, type); }},
    };
    for (const auto& [reason, start, end] : cases) {
        SCOPED_TRACE(reason);
        m_window.reset();
        EXPECT_TRUE(m_instance->Disconnect() && m_instance->Connect(m_channel.Get()));
        start();
        // Each time that the user opens the window, he is told.
        for (int time = 0; time < 2; ++time) {
            m_window.reset();
            m_frame->TakeCalls();
            m_window = std::make_unique<Window>(*m_instance, CompareFunction);
            const auto isTold = [this] { return Matches(Contains(StartsWith("UserDialog")))(m_frame->calls); };
            EXPECT_TRUE(WaitFor(isTold));
            Window::Settle();
        }
        EXPECT_FALSE(m_window->FindButton("Start Test").isEnabled());
        end();
        EXPECT_TRUE(WaitForStart());
    }
}

TEST_F(CompareSessionTests, ClosingTheWindowEndsTheTest)
{
    const auto isOffered = [this] {
        return std::ranges::any_of(m_instance->GetFunctions(), [](const DeviceFunction& function) {
            return function.id == CompareFunction && function.isEnabled;
        });
    };
    StartTest();
    const auto pace = AwaitPartOfCurve();
    EXPECT_FALSE(m_device.IsInService());
    EXPECT_FALSE(isOffered());
    m_window.reset();
    EXPECT_TRUE(WaitFor(isOffered));
    EXPECT_TRUE(m_device.IsInService());
    EXPECT_LT(m_device.GetPosition(), 100);
}

TEST_F(CompareSessionTests, EachValveHasItsOwnBaselineAndResult)
{
    Choose("Baseline PST");
    RunTest();
    m_window->Click("Save as Baseline Data");
    EXPECT_THAT(GetCurve(Baseline), Not(IsEmpty()));
    EXPECT_THAT(GetResult(), HasSubstr("Passed"));

    // A different device answers after the break.
    m_device.GetMemory().SetNumber(ParameterIds::device_id, 0x112233);
    m_channel->SetReactions({HartChannel::Reaction::AbortConnection});
    m_window->Click("Start Test");
    EXPECT_TRUE(WaitForStart());
    EXPECT_THAT(GetCurve(Baseline), IsEmpty());
    EXPECT_EQ(GetResult(), "");
}

/// A test disturbs the plant, so it should not have to be repeated.
TEST_F(CompareSessionTests, UserIsAskedOnceBeforeACurveIsDropped)
{
    const auto question = HasSubstr("isn't saved");
    const auto answer = [this](Fdt::DefaultButton button) {
        m_frame->TakeCalls();
        m_frame->pressedButtons = {button};
    };
    ChooseShortTrace();
    RunTest();
    const std::vector<QPointF> curve = GetCurve(Current);
    EXPECT_THAT(curve, SizeIs(Gt(100)));

    const struct
    {
        const char* step;
        std::function<void()> take;
    } steps[] = {
        {"another type of test", [this] { Choose("Normal PST"); }},
        {"another test", [this] { m_window->Click("Start Test"); }},
        {"closing the window", [this] { EXPECT_FALSE(m_window->Close()); }},
    };
    for (const auto& [step, take] : steps) {
        SCOPED_TRACE(step);
        answer(Fdt::DefaultButton::No);
        take();
        EXPECT_THAT(m_frame->TakeCalls(), ElementsAre(question));
        EXPECT_EQ(GetCurve(Current), curve);
        EXPECT_EQ(m_window->GetWidget().findChild<QComboBox*>()->currentText(), "Trace Test");
        EXPECT_TRUE(m_window->FindButton("Start Test").isEnabled());
    }

    // The button has asked the frame to close the window, and the user has refused.
    m_window->Click("Close");
    EXPECT_FALSE(m_window->FindButton("Close").isEnabled());
    answer(Fdt::DefaultButton::No);
    EXPECT_FALSE(m_window->Close());
    EXPECT_TRUE(m_window->FindButton("Close").isEnabled());

    // Saving fails.
    const fs::path place = TestMachine().GetFolder(KnownFolder::CommonData);
    fs::remove_all(place);
    std::ofstream(place) << "No folder can be here.";
    m_window->Click("Save as Current Data");
    fs::remove(place);
    answer(Fdt::DefaultButton::No);
    Choose("Normal PST");
    EXPECT_THAT(m_frame->TakeCalls(), ElementsAre(question));

    m_window->Click("Save as Current Data");
    Choose("Normal PST");
    Choose("Trace Test");
    EXPECT_EQ(GetCurve(Current), curve);
    EXPECT_TRUE(m_window->Close());
    EXPECT_THAT(m_frame->TakeCalls(), Not(Contains(question)));
}

TEST_F(CompareSessionTests, UnsavedCurveOutlivesItsValve)
{
    Choose("Baseline PST");
    RunTest();
    const std::vector<QPointF> curve = GetCurve(Current);
    const auto exchangeValve = [this](double id) {
        EXPECT_TRUE(m_instance->Disconnect());
        EXPECT_TRUE(WaitFor([this] { return !m_window->FindButton("Start Test").isEnabled(); }));
        m_device.GetMemory().SetNumber(ParameterIds::device_id, id);
        EXPECT_TRUE(m_instance->Connect(m_channel.Get()));
        EXPECT_TRUE(WaitForStart());
    };
    const double former = m_device.GetMemory().GetNumber(ParameterIds::device_id);
    exchangeValve(0x112233);
    EXPECT_EQ(GetCurve(Current), curve);
    EXPECT_TRUE(m_window->HasText("connected before"));

    m_window->Click("Save as Baseline Data");
    EXPECT_FALSE(m_window->HasText("connected before"));
    EXPECT_THAT(GetCurve(Baseline), IsEmpty());
    exchangeValve(former);
    EXPECT_EQ(GetCurve(Baseline), curve);
}

TEST_F(CompareSessionTests, FrameDeletesTheWindowDuringAQuestion)
{
    Choose("Baseline PST");
    RunTest();
    m_frame->reactions["UserDialog"] = [this] {
        m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
        m_window->Abandon();
    };
    m_window->Click("Start Test");
    m_frame->reactions.clear();
    m_window.reset();
    Open();
    EXPECT_TRUE(m_device.IsInService());
}

/// Otherwise it would begin minutes later.
TEST_F(CompareSessionTests, TestDoesNotWaitForAProcedure)
{
    const Window online(*m_instance, OnlineFunction);
    EXPECT_TRUE(WaitForStart());
    VariantBool isStarted = VARIANT_FALSE;
    const auto methods = m_instance->Get<IMethodInteraction>();
    methods->RunMethod(OnlineControl, u"fAuto1", &isStarted);
    EXPECT_TRUE(IsTrue(isStarted));
    m_frame->TakeCalls();
    m_window->Click("Start Test");
    EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("busy with a procedure")));
    EXPECT_TRUE(m_window->FindButton("Start Test").isEnabled());
    methods->CancelMethod(&isStarted);
}

TEST_F(CompareSessionTests, OnlyWholeCurvesAreSaved)
{
    Choose("Baseline PST");
    m_frame->TakeCalls();
    m_window->Click("Save as Baseline Data");
    EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("no data to save")));

    // The keys that follow the start of a test must not press another button.
    m_window->FindButton("Start Test").setFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
    auto pace = AwaitPartOfCurve();
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return})
        QTest::keyClick(QApplication::focusWidget(), key);
    EXPECT_EQ(m_window->frameClicks, 0);
    // Nor must the focus come to a save button when the user returns from another window.
    EXPECT_FALSE(m_window->FindButton("Save as Baseline Data").isEnabled());
    pace.reset();
    EXPECT_TRUE(WaitForStart());
}

TEST_F(CompareSessionTests, FilesThatCannotBeReadOrWrittenAreNamed)
{
    ChooseShortTrace();
    RunTest();
    m_window->Click("Save as Baseline Data");
    const fs::path baseline = FindFiles("baseline_trace").at(0);

    // A folder has the name of the file, so the file can't be written.
    const fs::path current = baseline.parent_path() / "current_trace.zvq50graphdata";
    fs::create_directories(current / "notes");
    m_frame->TakeCalls();
    m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
    m_window->Click("Save as Current Data");
    EXPECT_THAT(m_frame->TakeCalls(),
                ElementsAre(HasSubstr("existing Current Data of"),
                            AllOf(HasSubstr("could not be saved"), HasSubstr("directory"), HasSubstr(current))));
    EXPECT_THAT(FindFiles("current_trace"), SizeIs(1));

    std::ofstream(baseline) << "<GraphData><TpChannel><data x='0' y='1'/>";
    m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
    Choose("Normal PST");
    Choose("Trace Test");
    EXPECT_TRUE(m_window->HasText("can't be read: baseline_trace"));
    EXPECT_THAT(GetCurve(Baseline), IsEmpty());

    const fs::path pictures = TestMachine().GetFolder(KnownFolder::LocalData);
    fs::remove_all(pictures);
    std::ofstream(pictures) << "No folder can be here.";
    m_window->Click("Print PDF Report");
    fs::remove(pictures);
    EXPECT_THAT(m_frame->TakeCalls(),
                ElementsAre(AllOf(HasSubstr("report could not be created"), HasSubstr(pictures))));
}

/// As with a full disk.
TEST_F(CompareSessionTests, OnlySavingNeedsAFolder)
{
    const fs::path place = TestMachine().GetFolder(KnownFolder::CommonData);
    fs::remove_all(place);
    std::ofstream(place) << "No folder can be here.";
    m_window.reset();
    Open();
    Choose("Baseline PST");
    RunTest();
    const std::vector<QPointF> curve = GetCurve(Current);
    EXPECT_THAT(curve, SizeIs(Gt(100)));
    m_frame->TakeCalls();
    m_window->Click("Save as Baseline Data");
    EXPECT_THAT(m_frame->TakeCalls(), Contains(HasSubstr("could not be saved")));

    fs::remove(place);
    m_window->Click("Save as Baseline Data");
    EXPECT_EQ(GetCurve(Baseline), curve);
}

TEST_F(CompareSessionTests, EachWindowShowsItsOwnInstance)
{
    constexpr std::int32_t limit = ParameterIds::vDevDiagParm11;
    const auto getLimit = [](const Window& window) {
        return window.FindField<QLineEdit>("Cycle count: limit").text().trimmed().toStdString();
    };
    SimulatedPositioner otherDevice;
    const auto otherChannel = MakeCom<HartChannel>(otherDevice);
    const auto other = CreateInstance(u"OTHER");
    ASSERT_TRUE(other->StartNew() && other->SetDeviceType(other->GetDeviceTypes().at(0)) && other->Configure() &&
                other->Connect(otherChannel.Get()));
    m_device.GetMemory().SetNumber(limit, 111);
    otherDevice.GetMemory().SetNumber(limit, 222);

    const Window offline(*m_instance, OfflineFunction);
    const Window online(*m_instance, OnlineFunction);
    const Window otherOnline(*other, OnlineFunction);
    const Window otherCompare(*other, CompareFunction);
    EXPECT_TRUE(WaitFor([&] { return otherCompare.FindButton("Start Test").isEnabled(); }));
    EXPECT_TRUE(WaitForStart());

    StartTest();
    EXPECT_TRUE(WaitFor([this] { return GetCurve(Current).size() > 20; }));
    EXPECT_TRUE(otherCompare.FindButton("Start Test").isEnabled());
    otherOnline.OpenPage("Cycle count");
    EXPECT_TRUE(WaitFor([&] { return getLimit(otherOnline) == "222"; }));

    // The values of the page arrive only after the test.
    online.OpenPage("Cycle count");
    auto& message = offline.FindField<QLineEdit>("Message");
    message.setFocus();
    QTest::keyClicks(&message, "STORED");
    QTest::keyClick(&message, Qt::Key_Return);
    EXPECT_TRUE(WaitFor([&] { return offline.FindButton("Apply").isEnabled(); }));
    offline.Click("Apply");
    EXPECT_FALSE(offline.FindButton("Apply").isEnabled());
    EXPECT_TRUE(WaitForStart());
    EXPECT_TRUE(WaitFor([&] { return getLimit(online) == "111"; }));

    EXPECT_THAT(GetCurve(otherCompare, Current), IsEmpty());
    EXPECT_TRUE(otherDevice.IsInService());
    EXPECT_TRUE(m_device.IsInService());
}

/// The frame deletes the former window without asking it. That one tells the core a moment later that it is closed.
TEST_F(CompareSessionTests, TestRunsInAWindowThatHasReplacedAnother)
{
    const auto former = std::move(m_window);
    delete &former->GetWidget();
    Open();
    Choose("Baseline PST");
    RunTest();
    EXPECT_THAT(GetCurve(Current), SizeIs(Gt(100)));
    former->Abandon();
}
