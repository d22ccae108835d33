#include "frame/MethodPage.h"
#include "frame/UserInterface.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <gmock/gmock.h>
#include <optional>

using namespace testing;
using namespace ParameterIds;

namespace {

constexpr std::uint8_t readVariables = 9;
constexpr std::uint8_t writeVariable = 79;
constexpr std::uint8_t begun = 33;

/// The user fixes the setpoint, so the valve doesn't follow the control loop. The device never tells this setting.
class AllClearTests : public Test
{
protected:
    AllClearTests()
    {
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        EXPECT_TRUE(m_positioner.Connect());
        Open(m_positioner.instance);
    }

    void Open(Instance& instance)
    {
        m_window.emplace(instance, UserInterface::OnlineFunction);
        EXPECT_TRUE(m_window->CheckDevice());
        EXPECT_TRUE(m_window->ReadValues(m_window->FindPages(u"Commissioning").at(0).viewId));
    }
    bool Fix(const Text& setpoint)
    {
        m_window->SetValue(vSp, setpoint);
        m_window->SetValue(vSpSimulated, u"1");
        return m_window->Apply();
    }
    bool Release()
    {
        m_window->SetValue(vSpSimulated, u"0");
        return m_window->Apply();
    }
    /// The line goes away with the next answer to this command, and comes back after a while.
    void LoseAnswer(std::uint8_t command)
    {
        m_positioner.line.After(command, [this] {
            m_positioner.channel->SetReactions({HartChannel::Reaction::AbortConnection});
            m_positioner.line.After(writeVariable, [this] { m_positioner.channel->SetPluggedIn(false); });
        });
    }
    void PlugIn()
    {
        m_positioner.channel->SetPluggedIn(true);
        m_clock.Skip(std::chrono::seconds(20));
        EXPECT_TRUE(m_window->CheckDevice());
    }
    /// Returns the last page of a method that ends with the all-clear.
    std::string ReadEnd()
    {
        std::string last;
        EXPECT_TRUE(
            m_window->RunMethod(u"fResetCfgChanged", [&](const MethodPage& page) { last = ToUtf8(page.GetText()); }));
        return last;
    }

    const Matcher<std::string> m_isAutomatic = HasSubstr("You may switch");
    const Matcher<std::string> m_isManual = HasSubstr("Leave the loop in manual");

    SkippingClock m_clock;
    PositionerInstance m_positioner;
    DeviceMemory& m_device = m_positioner.device.GetMemory();
    std::optional<UserInterface> m_window;
};

} // namespace

TEST_F(AllClearTests, ComesOnlyWhenTheSetpointIsFree)
{
    EXPECT_THAT(ReadEnd(), m_isAutomatic);
    EXPECT_TRUE(Fix(u"33"));
    EXPECT_THAT(ReadEnd(), m_isManual);
    ASSERT_TRUE(m_positioner.instance.Disconnect());
    ASSERT_TRUE(m_positioner.instance.Connect(m_positioner.channel.Get()));
    EXPECT_TRUE(m_window->CheckDevice());
    EXPECT_THAT(ReadEnd(), m_isManual) << "after a new connection";
    EXPECT_TRUE(Release());
    EXPECT_THAT(ReadEnd(), m_isAutomatic);
}

TEST_F(AllClearTests, WaitsWhenTheSetpointMayBeFixed)
{
    LoseAnswer(readVariables);
    EXPECT_FALSE(Fix(u"33"));
    PlugIn();
    EXPECT_THAT(ReadEnd(), m_isManual);
}

// The device answers that it has begun, and then not at all.
TEST_F(AllClearTests, WaitsWhenTheDeviceFixesTheSetpointLater)
{
    for (const std::size_t answers : {1, 100}) {
        m_positioner.line.After(readVariables,
                                [&] { m_positioner.device.RefuseCommand(writeVariable, begun, answers); });
        m_positioner.frame->TakeCalls();
        EXPECT_EQ(Fix(u"33"), answers == 1);
        EXPECT_THAT(m_positioner.frame->TakeCalls(), Not(Contains(HasSubstr("were not written"))));
        EXPECT_THAT(ReadEnd(), m_isManual);
        m_positioner.device.RefuseCommand(writeVariable, 0, 0);
        EXPECT_TRUE(Release());
    }
}

// The next day, the tool has a new instance. The device reports "Device variable simulation active".
TEST_F(AllClearTests, WaitsWhileTheDeviceReportsASimulatedVariable)
{
    EXPECT_TRUE(Fix(u"33"));
    m_window.reset();
    ASSERT_TRUE(m_positioner.instance.Disconnect());
    Instance next(m_positioner.frame, PositionerInstance::Create(), u"NEXT");
    ASSERT_TRUE(next.StartNew() && next.SetDeviceType(next.GetDeviceTypes().at(0)) && next.Configure());
    ASSERT_TRUE(next.Connect(m_positioner.channel.Get()));
    Open(next);
    EXPECT_THAT(ReadEnd(), m_isManual);
    m_window.reset();
}
