#include "interfaces/ui/UserInterfaces.h"
#include "platform/files/NativePath.h"
#include "positioner/ParameterIds.h"
#include "tests/ui/DriverFixture.h"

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
    /// Nothing locks the navigation.
    bool IsUsable() const { return m_window->GetWidget().findChild<QTreeWidget*>()->isEnabled(); }
    double GetLimit() { return m_device.GetMemory().GetNumber(ParameterIds::vDevDiagParm11); }

    std::unique_ptr<Window> m_window = OpenOnlineWindow();
};

} // namespace

TEST_F(OnlineSessionTests, EngineerChangesALimitInTheDevice)
{
    m_window->OpenPage("Cycle count");
    Enter("Cycle count: limit", "5000");
    EXPECT_NE(GetLimit(), 5000);
    m_window->Click("Apply");
    EXPECT_TRUE(QTest::qWaitFor([this] { return GetLimit() == 5000; }, 20000));
    EXPECT_TRUE(QTest::qWaitFor([this] { return IsUsable(); }, 20000));
    EXPECT_FALSE(m_window->FindButton("Apply").isEnabled());
    EXPECT_EQ(GetField("Cycle count: limit"), "5000");

    // A wrong value stays with its reason, and can't be applied.
    Enter("Cycle count: limit", "99999999999");
    EXPECT_FALSE(m_window->FindButton("Apply").isEnabled());
    EXPECT_EQ(GetLimit(), 5000);
    m_window->Click("Cancel");
}

TEST_F(OnlineSessionTests, EngineerRunsAProcedureOfTheDevice)
{
    m_window->OpenPage("Cycle count");
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 777);
    m_window->Click("Read counters");
    ASSERT_TRUE(QTest::qWaitFor([this] { return HasText("Press OK to start"); }, 20000));
    EXPECT_FALSE(m_window->Close());
    for (int page = 0; page < 5 && !IsUsable(); ++page) {
        m_window->Click("OK");
        EXPECT_TRUE(QTest::qWaitFor([this] { return IsUsable() || m_window->FindButton("OK").isEnabled(); }, 20000));
    }
    EXPECT_TRUE(IsUsable());
    EXPECT_TRUE(QTest::qWaitFor([this] { return GetField("Cycle count: limit") == "777"; }, 20000));
}

TEST_F(OnlineSessionTests, WindowGoesOnWhenTheLineIsBack)
{
    m_device.GetMemory().SetNumber(ParameterIds::vDevDiagParm11, 777);
    m_channel->SetPluggedIn(false);
    m_window->OpenPage("Cycle count");
    EXPECT_NE(GetField("Cycle count: limit"), "777");
    m_channel->SetPluggedIn(true);
    m_window->OpenPage("Accumulated travel");
    m_window->OpenPage("Cycle count");
    EXPECT_TRUE(QTest::qWaitFor([this] { return GetField("Cycle count: limit") == "777"; }, 20000));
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
        ASSERT_TRUE(QTest::qWaitFor([&] { return m_window->FindButton(refresh).isEnabled(); }, 20000)) << page;
        m_frame->pressedButtons = {Fdt::DefaultButton::Yes};
        report.clear();
        m_window->Click("Print PDF Report");
        EXPECT_THAT(report, HasSubstr(printed)) << page;
    }
    TestMachine().onRunProgram = nullptr;
}

TEST_F(OnlineSessionTests, FrameMayDeleteTheWindowAtAnyMoment)
{
    const std::function<void()> moments[] = {
        [] {},
        [this] { m_window->OpenPage("Process values"); },
        [this] {
            m_window->OpenPage("Cycle count");
            m_window->Click("Read counters");
        },
        [this] {
            m_window->OpenPage("Cycle count");
            Enter("Cycle count: limit", "4000");
            QTest::mouseClick(&m_window->FindButton("Apply"), Qt::LeftButton);
        },
    };
    for (const auto& reach : moments) {
        reach();
        delete &m_window->GetWidget();
        Window::Settle();
        EXPECT_TRUE(m_window->Close());
        m_window = std::make_unique<Window>(*m_instance, OnlineFunction);
    }
}
