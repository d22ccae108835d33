#include "device_model/methods/DeviceRestorer.h"
#include "platform/files/Paths.h"
#include "positioner/ParameterIds.h"
#include "tests/support/DeviceCommands.h"
#include "tests/support/MethodFixture.h"

#include <array>
#include <cstdlib>
#include <functional>
#include <optional>
#include <random>

// These tests interrupt methods at every exchange and at every page. All the runs take minutes, so `./test` makes only
// a choice of them. See "A valve that isn't free" in CONTRIBUTING.md.

namespace {

using namespace DeviceCommands;
using namespace ParameterIds;
using namespace std::chrono_literals;

constexpr std::size_t forGood = 1'000'000;

const std::string automatic = "You may switch the control loop back to automatic.";
/// Each tells the user that the valve may not be back.
const std::string warnings[] = {"Leave the loop in manual",
                                "The valve may not follow the control loop",
                                "the valve doesn't follow its setpoint",
                                "Check both before the valve goes back",
                                "Check the calibration",
                                "Calibrate the valve before it goes back"};

bool Has(const std::vector<std::string>& words, std::string_view part)
{
    return std::ranges::any_of(words, [&](const std::string& text) { return text.find(part) != text.npos; });
}

/// What somebody with a handheld does at some time.
struct HandheldWork
{
    bool doesHeLock = false;
    std::uint8_t command = 0;
    std::vector<std::uint8_t> data{};
    std::chrono::milliseconds start{};
};
const HandheldWork test = {.command = switchTestMode, .data = {1, 2, 6}};
const HandheldWork lockedTest = {.doesHeLock = true, .command = switchTestMode, .data = {1, 2, 6}};
const HandheldWork fixedCurrent = {.command = fixCurrent, .data = {0x41, 0x88, 0, 0}};

/// A technician runs a method on a valve, and something happens meanwhile.
class Site final : public MethodFixture
{
public:
    using MethodFixture::line;
    using MethodFixture::model;
    using MethodFixture::positioner;
    using MethodFixture::user;

    SimulatedPositioner next;
    ResponseWindow window;
    /// So many exchanges from now on get no answer, and don't reach the device.
    std::size_t deadExchanges = 0;
    std::size_t exchanges = 0;
    std::function<void()> onMoment = [] {};

    Site()
    {
        model.GetMethodEnvironment().factoryDefaultGuard = SimulatedPositioner::factoryDefaultGuard;
        next.GetMemory().SetNumber(device_id, 0x112233);
        model.GetIdentificationService().IsExpectedDeviceTypeConnected();
        positioner.GetFaults().zeroDrift = 0.5; // A calibration removes it.
        GetOnlineValue(lvTestModeHoldTime).SetFloat(2);
        GetOnlineValue(lvTraceScanTime).SetNumber(0);
        line.onExchange = [this] { BeginExchange(); };
        user.answers = {{"The device is not", {"0", "1"}}, {"The device is locked", {"0"}}};
    }

    /// Returns all that the user reads, and the error last.
    std::vector<std::string> RunAndRead(std::u16string_view name)
    {
        user.pages.clear();
        window.messages.clear();
        instance.TakeEvents();
        if (dynamic_cast<IGraphTest*>(model.GetOperations().GetMethodByName(name)))
            RunTest(name, window);
        else
            Run(name);
        std::vector<std::string> words;
        for (const auto& list : {user.pages, window.messages, instance.TakeEvents("error")})
            words.insert(words.end(), list.begin(), list.end());
        return words;
    }

    bool IsInService()
    {
        positioner.ExecuteForHandheld(0, {});
        return positioner.IsInService();
    }

    /// A restart ends whatever somebody does with a handheld.
    void Restart()
    {
        positioner.LosePower();
        m_isAtWork = m_isHisTest = false;
    }
    /// He begins at the next exchange.
    void BeginWork(const HandheldWork& work)
    {
        m_plan = work;
        m_plan->start = GetClock().Now();
    }
    /// He begins after the device has restarted.
    void RestartFor(const HandheldWork& work)
    {
        Restart();
        m_plan = work;
        m_plan->start = GetClock().Now() + 10s;
    }
    /// Returns whether the device has obeyed him, and hasn't restarted since.
    bool IsHandheldAtWork() const { return m_isAtWork; }
    /// Returns how often the driver has moved the valve during his test.
    std::size_t CountDisturbances() const { return m_disturbances; }

    /// All faults end, and the worker goes on with the way back.
    void Recover()
    {
        onMoment = user.onPage = window.onCall = [] {};
        deadExchanges = 0;
        line.LoseAnswers(0, 0);
        line.PlugInto(positioner);
        positioner.Refuse(0, 0);
        positioner.GetFaults() = {};
        user.answers.clear();
        window.isConfirmed = true;
        for (int i = 0; i < 5; ++i) {
            GetClock().Sleep(5s);
            FollowPlan();
            model.GetMethodEnvironment().restorer.Continue();
        }
    }

private:
    void BeginExchange()
    {
        ++exchanges;
        const std::vector<std::int32_t> commands = line.TakeCommands();
        if (m_isHisTest)
            m_disturbances += static_cast<std::size_t>(std::ranges::count(commands, moveValve));
        FollowPlan();
        onMoment();
        if (deadExchanges == 0)
            return;
        --deadExchanges;
        GetClock().Sleep(1s);
        line.Disconnect();
        throw CBaseException(SourceLocation(u"Site"), ErrorCode::NoResponse);
    }

    void FollowPlan()
    {
        if (!m_plan || GetClock().Now() < m_plan->start)
            return;
        if (m_plan->doesHeLock)
            positioner.ExecuteForHandheld(writeLock, std::array<std::uint8_t, 1>{1});
        if (positioner.ExecuteForHandheld(m_plan->command, m_plan->data).responseCode == 0) {
            m_isAtWork = true;
            m_isHisTest |= m_plan->command == switchTestMode;
        }
        m_plan.reset();
    }

    std::optional<HandheldWork> m_plan;
    bool m_isAtWork = false;
    bool m_isHisTest = false;
    std::size_t m_disturbances = 0;

    void TestBody() override {}
};

struct Event
{
    std::string name;
    std::function<void(Site&)> strike;
    bool isPage = false;
};

const Event events[] = {
    {"answer lost", [](Site& site) { site.line.LoseAnswers(0, 1); }},
    {"line away for 3", [](Site& site) { site.deadExchanges = 3; }},
    {"line away for 30", [](Site& site) { site.deadExchanges = 30; }},
    {"line lost for good", [](Site& site) { site.deadExchanges = forGood; }},
    {"answers lost for good", [](Site& site) { site.line.LoseAnswers(0, forGood); }},
    {"malfunction", [](Site& site) { site.positioner.GetFaults().hasMalfunction = true; }},
    {"refused 16", [](Site& site) { site.positioner.Refuse(16, 1); }},
    {"refused 6", [](Site& site) { site.positioner.Refuse(6, 1); }},
    {"busy 15", [](Site& site) { site.positioner.Refuse(32, 15); }},
    {"busy for good", [](Site& site) { site.positioner.Refuse(32, forGood); }},
    {"restart", [](Site& site) { site.Restart(); }},
    {"restart in a lost answer",
     [](Site& site) {
         site.Restart();
         site.line.LoseAnswers(0, 1);
     }},
    {"restart, line away for 4",
     [](Site& site) {
         site.Restart();
         site.deadExchanges = 4;
     }},
    {"next valve",
     [](Site& site) {
         site.line.PlugInto(site.next);
         site.deadExchanges = 1;
     }},
    {"next valve after 3",
     [](Site& site) {
         site.line.PlugInto(site.next);
         site.deadExchanges = 3;
     }},
    {"status simulated by a handheld",
     [](Site& site) {
         site.positioner.ExecuteForHandheld(31, std::array<std::uint8_t, 3>{526 >> 8, 526 & 0xFF, 1});
     }},
    {"locked by a handheld",
     [](Site& site) { site.positioner.ExecuteForHandheld(writeLock, std::array<std::uint8_t, 1>{1}); }},
    {"window closed", [](Site& site) { site.model.GetOperations().CancelMethod(); }},
    {"window throws", [](Site&) { ResponseWindow::Close(); }, true},
    {"user cancels",
     [](Site& site) {
         site.user.answers[""] = {"cancel", "ok"};
         site.window.isConfirmed = false;
     },
     true},
};

const Event handheldEvents[] = {
    {"his test", [](Site& site) { site.BeginWork(test); }},
    {"his locked test", [](Site& site) { site.BeginWork(lockedTest); }},
    {"his current", [](Site& site) { site.BeginWork(fixedCurrent); }},
    {"restart, then his test", [](Site& site) { site.RestartFor(test); }},
    {"restart, then his current", [](Site& site) { site.RestartFor(fixedCurrent); }},
    {"restart in a lost answer, then his test",
     [](Site& site) {
         site.RestartFor(test);
         site.line.LoseAnswers(0, 1);
     }},
    {"restart, line away, then his locked test",
     [](Site& site) {
         site.RestartFor(lockedTest);
         site.deadExchanges = 12;
     }},
    {"restart, line away, then his current",
     [](Site& site) {
         site.RestartFor(fixedCurrent);
         site.deadExchanges = 12;
     }},
};

struct Row
{
    std::u16string_view method;
    bool endsWithAllClear = false;
    /// It can fix the valve while it runs. A page may throw when its window is closed.
    bool isTest = false;
};
const Row rows[] = {
    {u"fAuto1", true},
    {u"fAuto2", true},
    {u"fSpCalib4mA"},
    {u"fSpCalib20mA"},
    {u"device_master_reset", true},
    {u"device_self_test", true},
    {u"fSelfTest", true},
    {u"fFactoryDefault"},
    {u"fPstNormalTest", false, true},
    {u"fPstBaseLine", false, true},
    {u"fFullStrokeTime", false, true},
    {u"fNormalStep", false, true},
    {u"fLargeStep", false, true},
    {u"fSmallStep", false, true},
    {u"fValveTraceTest", false, true},
    {u"fResetCfgChanged", true},
    {u"lock_unlock_device"},
};
/// Each of these puts the device into other states for a while.
constexpr std::u16string_view methodsWithStates[] = {u"fSpCalib4mA", u"fNormalStep", u"fPstNormalTest",
                                                     u"fValveTraceTest"};

/// Long methods only repeat themselves in the middle.
bool IsWorthTrying(std::size_t place, std::size_t count)
{
    return place <= 40 || place + 14 >= count || place % (1 + count / 12) == 0;
}

class EndingsSweepTests : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        GetLanguageSupport().SetLanguageFromFile(CombinePath(GetModuleDirectory(&rows), u"NLS/Language.xml"), u"9",
                                                 false);
    }
    static void TearDownTestSuite() { GetLanguageSupport().Clear(); }

    /// Returns whether the next run is one of the choice.
    bool IsChosen(std::size_t share) { return m_isWhole || m_run++ % share == 0; }

    const bool m_isWhole = std::getenv("ALL_ENDINGS") != nullptr;

private:
    std::size_t m_run = 0;
};

struct Length
{
    std::size_t exchanges = 0;
    std::size_t pages = 0;
};

Length Measure(const Row& row)
{
    Site site;
    Length length;
    site.user.onPage = site.window.onCall = [&] { ++length.pages; };
    site.exchanges = 0;
    const auto words = site.RunAndRead(row.method);
    EXPECT_EQ(Has(words, automatic), row.endsWithAllClear) << ToUtf8(row.method);
    length.exchanges = site.exchanges;
    return length;
}

void CheckEnding(const Row& row, const Event& event, std::size_t place)
{
    Site site;
    const auto act = [&, moment = std::size_t{0}]() mutable {
        if (moment++ == place)
            event.strike(site);
    };
    if (event.isPage)
        site.user.onPage = site.window.onCall = act;
    else
        site.onMoment = act;
    const std::vector<std::string> words = site.RunAndRead(row.method);
    SCOPED_TRACE("last words: " + (words.empty() ? "" : words.back()));

    const bool isCleared = Has(words, automatic);
    EXPECT_TRUE(site.IsInService() || !isCleared) << "the all-clear is false";
    const bool isCalibrated = site.positioner.GetFaults().zeroDrift == 0;
    EXPECT_TRUE(isCalibrated || !Has(words, "Calibration Completed")) << "the success is false";
    GetClock().Sleep(4s); // A restart takes 3 seconds.
    const bool isLockWanted = row.method == u"lock_unlock_device";
    const bool isWarned = std::ranges::any_of(warnings, [&](const auto& part) { return Has(words, part); });
    // Nobody reads the words of a window that is closed.
    EXPECT_TRUE(site.IsInService() || isWarned || isLockWanted || event.name == "window closed") << "no warning";
    if (event.name.starts_with("next valve")) {
        site.next.ExecuteForHandheld(0, {});
        EXPECT_TRUE(site.next.IsInService());
        EXPECT_EQ(site.next.GetMemory().GetNumber(config_change_counter),
                  SimulatedPositioner().GetMemory().GetNumber(config_change_counter));
        EXPECT_FALSE(isCleared) << "the all-clear is for the next valve";
    }

    GetClock().Sleep(3min); // A calibration goes on.
    site.positioner.ExecuteForHandheld(31, std::array<std::uint8_t, 3>{526 >> 8, 526 & 0xFF, 0});
    site.positioner.ExecuteForHandheld(writeLock, std::array<std::uint8_t, 1>{0});
    site.Recover();
    if (isLockWanted)
        return;
    EXPECT_TRUE(site.IsInService()) << "the valve stays out of service";
    EXPECT_TRUE(Has(site.RunAndRead(u"return_to_normal"), automatic)) << "the loop stays in manual for good";
}

} // namespace

TEST_F(EndingsSweepTests, ValveIsFreeWhenTheDriverSaysSo)
{
    for (const Row& row : rows) {
        const Length length = Measure(row);
        for (const Event& event : events) {
            if (event.name == "window throws" && !row.isTest)
                continue;
            const std::size_t count = event.isPage ? length.pages : length.exchanges;
            for (std::size_t place = 0; place < count; ++place) {
                if (!IsWorthTrying(place, count) || !IsChosen(97))
                    continue;
                SCOPED_TRACE(ToUtf8(row.method) + ", " + event.name + " at " + std::to_string(place));
                CheckEnding(row, event, place);
            }
        }
    }
}

TEST_F(EndingsSweepTests, WorkOfOthersGoesOn)
{
    for (const std::u16string_view method : methodsWithStates) {
        const std::size_t count = Measure({method}).exchanges;
        for (const Event& event : handheldEvents) {
            for (std::size_t place = 0; place < count; ++place) {
                if (!IsWorthTrying(place, count) || !IsChosen(23))
                    continue;
                SCOPED_TRACE(ToUtf8(method) + ", " + event.name + " at " + std::to_string(place));
                Site site;
                site.onMoment = [&, moment = std::size_t{0}]() mutable {
                    if (moment++ == place)
                        event.strike(site);
                };
                site.RunAndRead(method);
                site.Recover();
                EXPECT_TRUE(!site.IsHandheldAtWork() || !site.IsInService()) << "his work has ended";
                EXPECT_EQ(site.CountDisturbances(), 0U);
            }
        }
    }
}

// Two events strike close to each other, and the user may have locked the device before.
TEST_F(EndingsSweepTests, ValveReturnsWhateverComesTwice)
{
    std::vector<std::size_t> counts;
    for (const std::u16string_view method : methodsWithStates)
        counts.push_back(Measure({method}).exchanges);
    for (unsigned seed = 0; seed < (m_isWhole ? 40'000U : 60U); ++seed) {
        std::mt19937 random(seed);
        const auto choose = [&](std::size_t count) { return random() % count; };
        const std::size_t method = choose(std::size(methodsWithStates));
        const std::size_t first = choose(choose(3) == 0 ? counts[method] : std::min<std::size_t>(counts[method], 24));
        const std::size_t second = first + choose(6);
        const auto chooseEvent = [&]() -> const Event& {
            const std::size_t event = choose(std::size(events) + std::size(handheldEvents));
            return event < std::size(events) ? events[event] : handheldEvents[event - std::size(events)];
        };
        const Event& one = chooseEvent();
        const Event& other = chooseEvent();
        if (one.isPage || other.isPage)
            continue;
        const auto userLock = static_cast<std::uint8_t>(choose(4));
        SCOPED_TRACE(std::to_string(seed) + ": " + ToUtf8(methodsWithStates[method]) + ", " + one.name + " at " +
                     std::to_string(first) + ", " + other.name + " at " + std::to_string(second) + ", lock " +
                     std::to_string(userLock));
        Site site;
        site.positioner.Execute(writeLock, std::array{userLock});
        site.onMoment = [&, moment = std::size_t{0}]() mutable {
            if (moment == first)
                one.strike(site);
            if (moment++ == second)
                other.strike(site);
        };
        site.RunAndRead(methodsWithStates[method]);
        site.Recover();

        // Everybody else ends his work.
        if (site.IsHandheldAtWork()) {
            site.positioner.ExecuteForHandheld(switchTestMode, std::array<std::uint8_t, 3>{0, 2, 6});
            site.positioner.ExecuteForHandheld(fixCurrent, std::array<std::uint8_t, 4>{});
        }
        site.positioner.ExecuteForHandheld(writeLock, std::array<std::uint8_t, 1>{0});
        site.Recover();
        EXPECT_FALSE(site.model.GetMethodEnvironment().restorer.IsAnythingLeft());
        if (userLock != 0)
            site.positioner.Execute(writeLock, std::array<std::uint8_t, 1>{0});
        EXPECT_TRUE(site.IsInService());
    }
}
