#include "frame/UserInterface.h"
#include "platform/text/Format.h"
#include "platform/text/Numbers.h"
#include "platform/text/Utf8.h"
#include "positioner/ParameterIds.h"
#include "tests/core/PositionerInstance.h"
#include "tests/support/SkippingClock.h"

#include <functional>
#include <gmock/gmock.h>
#include <optional>

using namespace testing;
using namespace ParameterIds;

namespace {

/// Whatever happens between an entry and "Apply", the valve gets what the user has chosen, or nothing.
class EntrySeamsTests : public Test
{
protected:
    static constexpr std::uint8_t percent = 57;
    static constexpr std::uint8_t milliamperes = 39;

    EntrySeamsTests()
    {
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        m_device.SetNumber(write_protect, 0);
        EXPECT_TRUE(m_positioner.Connect());
        m_window.emplace(m_positioner.instance, UserInterface::OnlineFunction);
        EXPECT_TRUE(m_window->CheckDevice());
        m_page = m_window->FindPages(u"Commissioning").at(0).viewId;
        Read();
    }

    void Read() { EXPECT_TRUE(m_window->ReadValues(m_page)); }
    void WatchLiveValues()
    {
        for (const double setpoint : {20, 50, 33, 80}) {
            m_device.SetNumber(vSp, setpoint);
            m_clock.Skip(std::chrono::seconds(5));
            Read();
        }
    }
    void LoseLine()
    {
        m_positioner.channel->SetPluggedIn(false);
        EXPECT_FALSE(m_positioner.instance.Upload());
        m_clock.Skip(std::chrono::seconds(20));
    }
    void FindLineAgain()
    {
        m_positioner.channel->SetPluggedIn(true);
        EXPECT_TRUE(m_window->CheckDevice());
    }
    void SwitchUnit()
    {
        m_device.SetNumber(vSpUnit, milliamperes);
        m_device.SetNumber(vSp, 12);
    }

    SkippingClock m_clock;
    PositionerInstance m_positioner;
    DeviceMemory& m_device = m_positioner.device.GetMemory();
    std::optional<UserInterface> m_window;
    std::int32_t m_page = 0;
};

} // namespace

TEST_F(EntrySeamsTests, ValveIsFixedWhereTheUserHasChosenOrNotAtAll)
{
    struct Case
    {
        const char* name;
        /// 50 is where the setpoint already stands.
        const char16_t* entry;
        std::function<void()> happens;
        bool isWritten;
    };
    const Case cases[] = {
        {"nothing", u"33", [] {}, true},
        {"live values", u"33", [&] { WatchLiveValues(); }, true},
        {"live values after the same number", u"50", [&] { WatchLiveValues(); }, true},
        {"a lost line", u"33", [&] { LoseLine(), FindLineAgain(); }, true},
        {"another unit", u"26.4", [&] { SwitchUnit(), Read(); }, false},
        {"another unit that nobody has read yet", u"26.4",
         [&] { m_clock.Skip(std::chrono::seconds(15)), SwitchUnit(); }, false},
        {"another unit while the line is gone", u"26.4", [&] { LoseLine(), SwitchUnit(), FindLineAgain(); }, false},
    };
    for (const auto& [name, entry, happens, isWritten] : cases) {
        SCOPED_TRACE(name);
        m_device.SetNumber(vSpUnit, percent);
        m_device.SetNumber(vSp, 50);
        m_device.SetNumber(vSpSimulated, 0);
        m_clock.Skip(std::chrono::seconds(15));
        Read();
        EXPECT_EQ(m_window->SetValue(vSpSimulated, u"1"), u"");
        EXPECT_EQ(m_window->SetValue(vSp, entry), u"");
        happens();
        EXPECT_EQ(m_window->Apply(), isWritten);
        EXPECT_EQ(m_device.GetNumber(vSpSimulated), isWritten);
        EXPECT_EQ(m_device.GetNumber(vSp) == ParseNumber<double>(entry).value, isWritten);
    }
}

TEST_F(EntrySeamsTests, LostChangeNeverReachesTheDeviceLater)
{
    const double limit = m_device.GetNumber(vDevDiagParm11);
    for (const bool isInstanceTold : {false, true}) {
        m_window->SetValue(vDevDiagParm11, u"5000");
        m_window->SetValue(descriptor, u"LOST");
        if (isInstanceTold)
            LoseLine();
        m_positioner.channel->SetPluggedIn(false);
        m_positioner.frame->TakeCalls();
        EXPECT_FALSE(m_window->Apply());
        const std::vector<std::string> calls = m_positioner.frame->TakeCalls();
        EXPECT_THAT(calls, Contains(AllOf(StartsWith("UserDialog"), HasSubstr("Cycle count: limit"),
                                          HasSubstr("Descriptor"), HasSubstr("no connection"))));
        EXPECT_THAT(calls, Not(Contains(StartsWith("OnErrorMessage"))));

        FindLineAgain();
        m_window->SetValue(message, u"NEXT CHANGE");
        EXPECT_TRUE(m_window->Apply());
        EXPECT_EQ(m_device.GetNumber(vDevDiagParm11), limit);
    }
}

TEST_F(EntrySeamsTests, WriteProtectionIsRemovedFirstAndSetLast)
{
    for (const char16_t* const protection : {u"1", u"0"}) {
        const Text text = Format(u"CHANGE %s", protection);
        m_window->SetValue(write_protect, protection);
        m_window->SetValue(message, text);
        EXPECT_TRUE(m_window->Apply());
        DeviceMemory expected;
        expected.SetText(message, ToUtf8(text));
        EXPECT_THAT(m_device.GetBytes(message), ElementsAreArray(expected.GetBytes(message)));
    }
}
