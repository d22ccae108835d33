#include "device_model/DataMethods.h"
#include "device_model/IHistogramDataCallback.h"
#include "device_model/methods/MethodExceptions.h"
#include "platform/files/Paths.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/MethodNames.h"
#include "tests/support/MethodFixture.h"
#include "tests/support/ResponseWindow.h"

#include <functional>
#include <gmock/gmock.h>
#include <map>
#include <optional>
#include <set>

namespace {

using namespace ParameterIds;
using testing::ElementsAreArray;
using testing::StartsWith;

class AnyHistogram final : public IHistogramDataCallback
{
    void AddValues(std::span<const float>, std::span<const float>) override {}
};

const std::string loopInAutomatic = "You may switch the control loop back to automatic.";
const std::string loopInManual = "The valve may still be moving, or not follow the control loop. Leave the loop in "
                                 "manual until you have checked the valve and the device status.";

/// A technician who runs one method on a valve.
class Plant final : public MethodFixture
{
public:
    using MethodFixture::After;
    using MethodFixture::GetOnlineValue;
    using MethodFixture::instance;
    using MethodFixture::line;
    using MethodFixture::model;
    using MethodFixture::positioner;
    using MethodFixture::Run;
    using MethodFixture::user;

    /// The window that draws a valve test.
    ResponseWindow window;

    Plant()
    {
        model.GetMethodEnvironment().factoryDefaultGuard = SimulatedPositioner::factoryDefaultGuard;
        // Even the shortest tests have all steps that can be interrupted.
        GetOnlineValue(lvTestModeHoldTime).SetFloat(2);
        GetOnlineValue(lvTraceScanTime).SetNumber(0);
    }

    /// Runs a method that sends data to a window. Its errors reach the caller.
    void RunForWindow(std::u16string_view name)
    {
        IOperations& operations = model.GetOperations();
        IVirtualMemory& values = GetOnlineValues();
        try {
            operations.UseMethod(operations.GetMethodByName(name)->GetId(), [&](IMethod& method) {
                if (auto* test = dynamic_cast<IGraphTest*>(&method))
                    test->RunTest(window, values);
                else if (auto* log = dynamic_cast<IGridDataReader*>(&method))
                    log->ReadGridData(instance, values);
                else
                    dynamic_cast<IHistogramReader&>(method).ReadHistogram(histogram, values);
            });
        } catch (const cancel_exception&) {
        } catch (const CBaseException&) {
        }
    }

    /// Returns the commands that the method has sent, except those for the device's identity and status. Repeated
    /// requests for samples count as one command.
    std::vector<std::int32_t> TakeCommands()
    {
        constexpr std::int32_t readSamples = 141;
        std::vector<std::int32_t> commands = line.TakeCommands();
        std::erase_if(commands, [](std::int32_t command) { return command == 0 || command == 48; });
        const auto rest = std::ranges::unique(
            commands, [](std::int32_t first, std::int32_t second) { return first == second && first == readSamples; });
        commands.erase(rest.begin(), rest.end());
        return commands;
    }

    /// Returns the last page or message, which tells how the method has ended.
    std::string GetOutcome() const
    {
        std::string outcome = window.messages.empty() ? "" : window.messages.back();
        for (const std::string& page : user.pages) {
            if (page != loopInAutomatic && page != loopInManual && page != abortNote + "..." &&
                !page.starts_with("Delay for"))
                outcome = page;
        }
        return outcome;
    }

    /// Waits until the device has finished, so that another run can start.
    void Recover()
    {
        user.operations = &model.GetOperations();
        user.answers.clear();
        user.endedRuns = 0;
        user.onPage = [] {};
        window = {};
        line.LoseAnswers(0, 0);
        line.onExchange = [] {};
        for (int i = 0; i < 3 && !positioner.IsInService(); ++i) {
            GetClock().Sleep(std::chrono::minutes(1));
            line.DataExchange(0, {});
        }
    }

    double GetStored(std::int32_t id) { return GetOnlineValue(id).GetDouble(ImageView::Stored); }

private:
    const std::string abortNote = "The procedure has ended because the device did not confirm a command.";
    AnyHistogram histogram;

    void TestBody() override {}
};

using Change = std::function<void(SimulatedPositioner&)>;
using Answers = std::map<std::string, std::vector<std::string>>;

struct Case
{
    std::u16string_view method;
    std::string outcome;
    std::vector<std::int32_t> commands;
    Change prepare = [](SimulatedPositioner&) {};
    Answers answers = {};
    /// The purpose of the method.
    std::function<bool(SimulatedPositioner&)> isDone = [](SimulatedPositioner&) { return true; };
    bool isForWindow = false;

    void Run(Plant& plant) const
    {
        prepare(plant.positioner);
        plant.user.answers.insert(answers.begin(), answers.end());
        if (isForWindow)
            plant.RunForWindow(method);
        else
            plant.Run(method);
    }
};

Change Set(std::int32_t id, double value)
{
    return [=](SimulatedPositioner& positioner) { positioner.GetMemory().SetNumber(id, value); };
}

Change Refuse(std::int32_t command, std::uint8_t code)
{
    return [=](SimulatedPositioner& positioner) { positioner.RefuseCommand(command, code, 100); };
}

template <typename Value>
Change Break(Value DeviceFaults::*fault, Value value)
{
    return [=](SimulatedPositioner& positioner) { positioner.GetFaults().*fault = value; };
}

auto Holds(std::int32_t id, double value)
{
    return [=](SimulatedPositioner& positioner) { return positioner.GetMemory().GetNumber(id) == value; };
}

const Change protect = Set(write_protect, 1);
const Change nothing = [](SimulatedPositioner&) {};

struct Repetition
{
    std::int32_t command;
    std::size_t count = 1;
};
std::vector<std::int32_t> Sequence(std::initializer_list<Repetition> repetitions)
{
    std::vector<std::int32_t> commands;
    for (const auto& [command, count] : repetitions)
        commands.insert(commands.end(), count, command);
    return commands;
}

const auto calibration = Sequence({{190}, {160}, {128, 2}, {131, 11}, {129, 2}, {128}, {163}, {157}, {161}});
const auto restoration = Sequence({{176},     {128, 4}, {129, 8}, {131, 11}, {133, 4}, {135},    {138}, {142}, {146},
                                   {148, 10}, {151},    {153},    {155},     {157},    {159, 6}, {161}, {163}, {165},
                                   {170, 5},  {172},    {174},    {178},     {181},    {183},    {185}, {188}});

std::vector<std::int32_t> TestMode(std::vector<std::int32_t> start, std::size_t phaseCount,
                                   std::initializer_list<std::int32_t> phase, std::initializer_list<std::int32_t> end)
{
    for (std::size_t i = 0; i < phaseCount; ++i)
        start.insert(start.end(), phase);
    start.insert(start.end(), end);
    return start;
}

std::vector<std::int32_t> Steps(std::size_t count)
{
    return TestMode({76, 71, 137, 139, 140}, count, {140, 141}, {137, 71});
}

const auto partialStroke = TestMode({187, 9, 190, 145, 76, 71, 137, 139}, 5, {140, 141}, {139, 137, 71, 145});
const auto trace = TestMode({76, 71, 137, 139, 140, 139}, 5, {139, 140, 141}, {137, 71});

void StartSimulation(SimulatedPositioner& positioner)
{
    positioner.Execute(31, std::array<std::uint8_t, 3>{526 >> 8, 526 & 0xFF, 1});
}

/// A test that nobody will end, because its program has crashed.
void StartTest(SimulatedPositioner& positioner)
{
    positioner.Execute(71, std::array<std::uint8_t, 1>{1});
    positioner.Execute(137, std::array<std::uint8_t, 3>{1, 2, 6});
}

/// The user sets two bits of a status byte.
Case SimulateStatus(std::u16string_view method, std::int32_t statusByte)
{
    return {method,
            "Choose the bits",
            Sequence({{527, 8}}),
            StartSimulation,
            {{"Choose the bits", {"5"}}},
            Holds(statusByte, 5)};
}

/// All methods. The first row of each succeeds and does everything that the method can do.
const Case cases[] = {
    // Pages only
    {u"fPreSP", "", {}},
    {u"fResetWarning", "The warning has been confirmed", {}},
    {u"return_to_normal", "", {}},
    {u"warning_message", "Settings are about to be sent", {}},

    // Counters
    {u"fReadDiagVariables", "The counters have been read", {159, 159, 159, 159, 159, 159, 95}},
    {u"fTvlAcumReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm18, 0)},
    {u"fCycleCntReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm19, 0)},
    {u"fOperCntReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm1A, 0)},
    {u"fFullOpCntReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm1B, 0)},
    {u"fFullClCntReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm1C, 0)},
    {u"fTravelHistogramReset", "What the device has recorded", {180}, nothing, {}, Holds(vDevDiagParm20, 0)},
    {u"fTempHistogramReset", "What the device has recorded", {180}, nothing, {}, Holds(vDevDiagParm2A, 0)},
    {u"fTvlAcumReset", "What the device has recorded", {180, 159}, Break(&DeviceFaults::hasMalfunction, true)},
    {u"fFullClCntReset", "The device is write protected", {180}, protect},
    {u"fOperCntReset", "Response from the device: The device is busy", std::vector(12, 180), Refuse(180, 32)},

    // Alarms
    {u"fResetCriticalNvmFail", "The message has been reset", {190}},
    {u"fResetCriticalNvmFail",
     "The message could not be reset",
     {190, 190, 190},
     Break(&DeviceFaults::hasCriticalMemoryDefect, true)},
    {u"fResetNonCriticalNvmFail", "The message has been reset", {190}, Set(device_specific_status_0, 0x80)},
    {u"fResetAutoCalibRunning", "The message has been reset", {190}, Set(device_specific_status_0, 0x02)},
    {u"fResetDiagnosisRunning", "The message has been reset", {190}, Set(device_specific_status_0, 0x08)},
    {u"fResetPstFailAlarm", "The message has been reset", {190}, Set(device_specific_status_2, 0x01)},
    {u"fResetAutoFail", "The message has been reset", {190}, Set(device_specific_status_3, 0x20)},
    {u"fResetDiagnosisFail", "The message has been reset", {190}, Set(device_specific_status_5, 0x01)},
    {u"fResetCfgChanged", "The message \"Configuration changed\"", {38, 38}, Set(config_change_counter, 99)},
    {u"fResetCfgChanged", "Response from the device: ", {38, 38}, Refuse(38, 9)},

    // Calibration
    {u"fAuto1", "Calibration Completed", calibration},
    {u"fAuto2", "Calibration Completed", calibration},
    {u"fAuto2", "The device is busy.", {}, Set(device_specific_status_0, 0x04)},
    {u"fAuto2", "Device is in write protect mode", {190, 160}, protect},
    {u"fAuto2", "Failed to start Calibration", {190, 160}, Break(&DeviceFaults::hasAir, false)},
    {u"fAuto2", "Failed to complete Calibration", {190, 160}, Break(&DeviceFaults::upperStop, 30.0)},
    {u"fSpCalib4mA", "The input has been calibrated at 4 mA", {76, 71, 40, 45, 40, 71, 129}},
    {u"fSpCalib20mA", "The input has been calibrated at 20 mA", {76, 71, 40, 46, 40, 71, 129}},
    {u"fSpCalib4mA", "The device is write protected", {76, 71, 40, 71}, protect},
    {u"fSpCalib4mA", "Response from the device: ", {76, 71, 40, 45, 40, 71}, Refuse(45, 9)},

    // The device as a whole
    {u"device_master_reset", "The device has been restarted", {42}},
    {u"device_master_reset", "The device has been restarted", {137, 42}, StartTest},
    {u"device_master_reset", "The device has not finished its restart", {42}, Break(&DeviceFaults::isNeverReady, true)},
    {u"device_master_reset", "The device has been restarted", {42}, Break(&DeviceFaults::hasMalfunction, true)},
    {u"device_self_test", "The self-test found no fault", {41}},
    {u"device_self_test", "Response from the device: ", {41}, Refuse(41, 6)},
    {u"fSelfTest", "The self-test found no fault", {41}},
    {u"fSelfTest", "Response from the device: ", {41}, Refuse(41, 6)},
    {u"fFactoryDefault", "The factory settings have been restored", restoration},
    {u"fFactoryDefault", "The device is write protected", {176}, protect},
    {u"fFactoryDefault", "The device has refused", {176}, Refuse(176, 12)},
    {u"fFactoryDefault", "The device has not finished", {176}, Break(&DeviceFaults::isNeverReady, true)},

    // Status simulation and categories
    {u"SimulationEnable", "The simulation is being started", {526}},
    {u"SimulationEnable", "The device is write protected", {526}, protect},
    {u"SimulationDisable", "The simulation is being ended", {526}},
    SimulateStatus(u"fSetSimDevStatus", device_status),
    SimulateStatus(u"fSetSimDevSpecStatus0", device_specific_status_0),
    SimulateStatus(u"fSetSimDevSpecStatus1", device_specific_status_1),
    SimulateStatus(u"fSetSimDevSpecStatus2", device_specific_status_2),
    SimulateStatus(u"fSetSimDevSpecStatus3", device_specific_status_3),
    SimulateStatus(u"fSetSimDevSpecStatus4", device_specific_status_4),
    SimulateStatus(u"fSetSimDevSpecStatus5", device_specific_status_5),
    SimulateStatus(u"fSetExtendedFldDevStatus", extended_fld_device_status),
    SimulateStatus(u"fSetStandardizedStatus0", standardized_status_0),
    SimulateStatus(u"fSetStandardizedStatus1", standardized_status_1),
    {u"fSetSimDevStatus", "The device does not simulate its status now", {527}},
    {u"fRead_Condensed_Status_Map", "The categories will be read", {523, 523}},
    {u"fSet_ne107_config", "The categories have been written", {15, 523, 523, 524, 524, 523, 523}},
    {u"fSet_ne107_config", "The device is write protected", {15}, protect},
    {u"fSet_ne107_config", "Response from the device: ", {15, 523}, Refuse(523, 5)},
    {u"fReset_Condensed_Status_Map", "All categories", {525, 523, 523}},
    {u"fReset_Condensed_Status_Map", "The device is write protected", {525}, protect},

    // The lock
    {u"lock_unlock_device", "The device is not locked", {76}, nothing, {{"The device is not", {"1"}}}},
    {u"lock_unlock_device",
     "The device is not locked",
     {76, 71, 76, 71, 76},
     nothing,
     {{"The device is not", {"0", "1"}}, {"The device is locked", {"0"}}}},
    {u"lock_unlock_device",
     "The device is locked, maybe by another tool",
     {76},
     Set(lock_device_status_code, 0x01),
     {{"The device is locked, maybe", {"1"}}}},
    {u"lock_unlock_device",
     "Response from the device: The device cannot be locked or unlocked now",
     {76, 71},
     Set(lock_device_status_code, 0x01)},

    // Partial stroke tests
    {u"fReadPstInfo", "Show test count and time", {144}},
    {u"fReadPstParm", "The settings of the partial stroke test", std::vector(8, 142)},
    {u"fReadPstResult", "Show last result", {145}},
    {.method = u"fPstBaseLine", .outcome = "INFO", .commands = partialStroke, .isForWindow = true},
    {.method = u"fPstNormalTest", .outcome = "INFO", .commands = partialStroke, .isForWindow = true},
    {u"fPstBaseLine", "Moves the valve", {}},
    {u"fPstNormalTest", "Moves the valve", {}},

    // Other tests of the valve
    {.method = u"fFullStrokeTime", .outcome = "INFO", .commands = Steps(3), .isForWindow = true},
    {.method = u"fNormalStep", .outcome = "INFO", .commands = Steps(9), .isForWindow = true},
    {.method = u"fLargeStep", .outcome = "INFO", .commands = Steps(15), .isForWindow = true},
    {.method = u"fSmallStep", .outcome = "INFO", .commands = Steps(25), .isForWindow = true},
    {.method = u"fValveTraceTest", .outcome = "INFO", .commands = trace, .isForWindow = true},
    {u"fValveTraceTest", "Moves the valve", trace},

    // What the device has recorded
    {.method = u"fTvlHistogram", .outcome = "", .commands = std::vector(3, 150), .isForWindow = true},
    {.method = u"fTempHistogram", .outcome = "", .commands = std::vector(4, 150), .isForWindow = true},
    {.method = u"fPstEventLog", .outcome = "", .commands = Sequence({{144}, {145, 4}}), .isForWindow = true},
    {.method = u"fReadLogDataRecord", .outcome = "", .commands = Sequence({{167}, {168, 5}}), .isForWindow = true},
};

/// The user reads the texts that are installed.
class DeviceMethodsTests : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        GetLanguageSupport().SetLanguageFromFile(CombinePath(GetModuleDirectory(&cases), u"NLS/Language.xml"), u"9",
                                                 false);
    }
    static void TearDownTestSuite() { GetLanguageSupport().Clear(); }
};

} // namespace

TEST_F(DeviceMethodsTests, EndAsTheyShould)
{
    for (const Case& expected : cases) {
        SCOPED_TRACE(ToUtf8(expected.method) + ": " + expected.outcome);
        Plant plant;
        expected.Run(plant);
        EXPECT_THAT(plant.GetOutcome(), StartsWith(expected.outcome));
        EXPECT_THAT(plant.TakeCommands(), ElementsAreArray(expected.commands));
        EXPECT_EQ(plant.user.endedRuns, expected.isForWindow ? 0 : 1);
        EXPECT_TRUE(expected.isDone(plant.positioner));
        EXPECT_TRUE(plant.positioner.IsInService() || plant.positioner.GetFaults().isNeverReady);
    }
}

TEST_F(DeviceMethodsTests, WaitForTheDeviceHoweverFastTheLineIs)
{
    const std::pair<std::u16string_view, std::string> outcomes[] = {
        {u"device_master_reset", "The device has been restarted"},
        {u"device_self_test", "The self-test found no fault"},
        {u"fSelfTest", "The self-test found no fault"},
    };
    for (const auto& [method, outcome] : outcomes) {
        Plant plant;
        plant.line.isInstant = true;
        plant.Run(method);
        EXPECT_THAT(plant.GetOutcome(), StartsWith(outcome));
    }
}

TEST_F(DeviceMethodsTests, AreAllTried)
{
    std::set<std::u16string_view> tried;
    for (const Case& row : cases)
        tried.insert(row.method);
    for (const MethodName& method : methodNames)
        EXPECT_TRUE(tried.contains(method.name)) << ToUtf8(method.name);
}

namespace {

/// What can happen while a method runs: during an exchange with the device, or while it asks the user.
struct Interruption
{
    enum class Moment
    {
        Exchange,
        Page,
    };

    std::string name;
    Moment moment;
    std::function<void(Plant&)> strike;
    /// A cancellation after the last page would end the next run.
    bool canOutlastRun = false;
};

using enum Interruption::Moment;
const Interruption interruptions[] = {
    {"answer lost", Exchange, [](Plant& plant) { plant.line.LoseAnswers(0); }},
    {"line dead for a while", Exchange, [](Plant& plant) { plant.line.LoseAnswers(0, 2); }},
    {"power lost", Exchange, [](Plant& plant) { plant.positioner.LosePower(); }},
    {"instance released", Exchange,
     [](Plant& plant) {
         plant.user.operations = nullptr;
         plant.model.GetOperations().CloseMethod();
     }},
    {"cancelled by the user", Page,
     [](Plant& plant) {
         plant.user.answers[""] = {"cancel", "ok"};
     }},
    {"user interface closed", Page,
     [](Plant& plant) {
         plant.user.operations = nullptr;
         plant.model.GetOperations().CancelMethod();
     },
     true},
};

/// Returns how many moments there were.
std::size_t RunInterrupted(Plant& plant, const Case& row, const Interruption& interruption, std::size_t place)
{
    std::size_t moments = 0;
    const auto onMoment = [&] {
        if (moments++ == place)
            interruption.strike(plant);
    };
    if (interruption.moment == Exchange)
        plant.line.onExchange = onMoment;
    else
        plant.user.onPage = plant.window.onCall = onMoment;
    row.Run(plant);
    return moments;
}

/// Tries every moment at the beginning and at the end of a run. In between, long methods only repeat themselves.
std::vector<std::size_t> ChoosePlaces(std::size_t momentCount)
{
    constexpr std::size_t beginning = 18;
    constexpr std::size_t end = 8;
    const std::size_t stride = 1 + momentCount / 5;
    std::vector<std::size_t> places;
    for (std::size_t place = 0; place < momentCount; ++place) {
        if (place < beginning || place + end >= momentCount || place % stride == 0)
            places.push_back(place);
    }
    return places;
}

} // namespace

// Such faults would be noticed late: a valve that stays still after a calibration, or a device that keeps a method's
// private data.
TEST_F(DeviceMethodsTests, LeaveTheValveAsItWasWhateverInterruptsThem)
{
    constexpr auto never = static_cast<std::size_t>(-1);
    std::set<std::u16string_view> tried;
    for (const Case& row : cases) {
        if (!tried.insert(row.method).second)
            continue;
        std::map<Interruption::Moment, std::vector<std::size_t>> places;
        for (const Interruption& interruption : interruptions) {
            if (!places.contains(interruption.moment)) {
                Plant undisturbed;
                places[interruption.moment] = ChoosePlaces(RunInterrupted(undisturbed, row, interruption, never));
            }
            std::optional<Plant> plant;
            for (const std::size_t place : places[interruption.moment]) {
                SCOPED_TRACE(ToUtf8(row.method) + ", " + interruption.name + " at " + std::to_string(place));
                if (!plant || interruption.canOutlastRun)
                    plant.emplace();
                RunInterrupted(*plant, row, interruption, place);
                EXPECT_EQ(plant->user.endedRuns, row.isForWindow ? 0 : 1);
                plant->Recover();
                EXPECT_TRUE(plant->positioner.IsInService());
                EXPECT_EQ(plant->GetStored(lvFactoryDefault), 0);
            }
        }
    }
}

TEST_F(DeviceMethodsTests, TellThatTheDeviceWasWithoutPower)
{
    const std::pair<std::u16string_view, std::string> ends[] = {
        {u"fAuto2", "Failed to complete Calibration"},
        {u"fPstNormalTest", "The test was interrupted"},
        {u"fValveTraceTest", "The test was interrupted"},
    };
    constexpr std::size_t whileItRuns = 14;
    const auto& powerLoss = *std::ranges::find(interruptions, "power lost", &Interruption::name);
    for (const auto& [method, end] : ends) {
        Plant plant;
        RunInterrupted(plant, *std::ranges::find(cases, method, &Case::method), powerLoss, whileItRuns);
        EXPECT_THAT(plant.GetOutcome(), StartsWith(end));
        plant.Recover();
        EXPECT_TRUE(plant.positioner.IsInService());
    }
}

namespace {

/// What can strike once the device has the command that does the work of a method.
struct Event
{
    std::string name;
    std::function<void(Plant&)> strike;
};

const Event events[] = {
    {"malfunction", [](Plant& plant) { plant.positioner.GetFaults().hasMalfunction = true; }},
    {"busy", [](Plant& plant) { plant.positioner.Refuse(32, 1'000); }},
    {"status refused", [](Plant& plant) { plant.positioner.RefuseCommand(48, 6, 1'000); }},
    {"power lost", [](Plant& plant) { plant.positioner.LosePower(); }},
    {"line lost", [](Plant& plant) { plant.line.LoseAnswers(0, 1'000); }},
    {"locked by a handheld",
     [](Plant& plant) { plant.positioner.ExecuteForHandheld(71, std::array<std::uint8_t, 1>{1}); }},
};

} // namespace

// People switch the loop back because the last page tells them so.
TEST_F(DeviceMethodsTests, ReleaseTheLoopOnlyWhenTheDeviceConfirmsIt)
{
    const std::string_view automatic = loopInAutomatic;
    const std::string_view manual = loopInManual;
    const std::string_view calibrated = "The input has been calibrated at 4 mA.";
    const std::string_view doubtful = "The calibration didn't end normally. Leave the loop in manual, check the valve, "
                                      "then calibrate the input again.";
    const struct
    {
        std::u16string_view method;
        std::int32_t command;
        /// These are in the order of the events.
        std::array<std::string_view, std::size(events)> lastPages;
    } rows[] = {
        {u"fAuto2", 160, {manual, manual, manual, manual, manual, automatic}},
        {u"fSpCalib4mA", 40, {doubtful, doubtful, calibrated, doubtful, doubtful, calibrated}},
        {u"device_master_reset", 42, {manual, manual, manual, automatic, manual, automatic}},
        {u"device_self_test", 41, {manual, manual, manual, automatic, manual, automatic}},
        {u"fResetCfgChanged", 38, {manual, manual, manual, automatic, manual, automatic}},
    };
    for (const auto& [method, command, lastPages] : rows) {
        for (std::size_t i = 0; i < std::size(events); ++i) {
            SCOPED_TRACE(ToUtf8(method) + ", " + events[i].name);
            Plant plant;
            plant.After(command, 1, [&] { events[i].strike(plant); });
            plant.Run(method);
            EXPECT_EQ(plant.user.pages.back(), lastPages[i]);
            EXPECT_TRUE(plant.positioner.IsInService() || lastPages[i] == manual || lastPages[i] == doubtful);
        }
    }
}

TEST_F(DeviceMethodsTests, LeaveTheNextValveAlone)
{
    for (const auto* method :
         {u"fFactoryDefault", u"device_master_reset", u"fAuto2", u"fSpCalib4mA", u"fCycleCntReset"}) {
        Plant plant;
        EXPECT_TRUE(plant.model.GetIdentificationService().IsExpectedDeviceTypeConnected());
        plant.user.onPage = [&] {
            plant.line.Disconnect();
            plant.positioner.GetMemory().SetNumber(device_id, 0x112233);
        };
        plant.Run(method);
        EXPECT_THAT(plant.TakeCommands(), testing::IsEmpty()) << ToUtf8(method);
        EXPECT_EQ(plant.user.endedRuns, 1);
    }
}

// The commands write all categories, and the data set starts with defaults.
TEST_F(DeviceMethodsTests, WriteOnlyTheCategoriesThatTheUserHasChosen)
{
    constexpr std::int32_t chosen = statusmap_variable_016;
    constexpr std::int32_t other = statusmap_variable_049;
    Plant plant;
    DeviceMemory& device = plant.positioner.GetMemory();
    device.SetNumber(other, 5);
    plant.GetOnlineValue(chosen).SetNumber(4);
    plant.Run(u"fSet_ne107_config");
    EXPECT_EQ(device.GetNumber(chosen), 4);
    EXPECT_EQ(device.GetNumber(other), 5);
    EXPECT_EQ(plant.GetStored(other), 5);
}

// The user mends what was wrong, and tries again. The device takes the map in two halves.
TEST_F(DeviceMethodsTests, KeepCategoriesChosenUntilTheDeviceHasThem)
{
    constexpr std::int32_t first = statusmap_variable_016;
    constexpr std::int32_t second = statusmap_variable_049;
    struct Case
    {
        const char* name;
        std::function<void(Plant&)> prepare;
        bool isFirstTaken = false;
    };
    const Case cases[] = {
        {"write-protected", [](Plant& plant) { protect(plant.positioner); }},
        {"Cancel",
         [](Plant& plant) {
             plant.user.answers["The categories on this page"] = {"cancel", "ok"};
         }},
        {"refused", [](Plant& plant) { plant.positioner.RefuseCommand(524, 9, 1); }},
        {"the second half is refused",
         [](Plant& plant) { plant.After(524, 1, [&] { plant.positioner.RefuseCommand(524, 9, 1); }); }, true},
    };
    for (const auto& [name, prepare, isFirstTaken] : cases) {
        SCOPED_TRACE(name);
        Plant plant;
        DeviceMemory& device = plant.positioner.GetMemory();
        device.SetNumber(first, 1);
        device.SetNumber(second, 5);
        plant.GetOnlineValue(first).SetNumber(4);
        plant.GetOnlineValue(second).SetNumber(4);
        prepare(plant);
        plant.Run(u"fSet_ne107_config");
        EXPECT_EQ(device.GetNumber(first), isFirstTaken ? 4 : 1);
        EXPECT_EQ(device.GetNumber(second), 5);
        EXPECT_EQ(plant.GetOnlineValue(first).IsEditUnchanged(), isFirstTaken);
        EXPECT_FALSE(plant.GetOnlineValue(second).IsEditUnchanged());

        device.SetNumber(write_protect, 0);
        plant.Run(u"fSet_ne107_config");
        EXPECT_EQ(device.GetNumber(first), 4);
        EXPECT_EQ(device.GetNumber(second), 4);
        EXPECT_TRUE(plant.GetOnlineValue(first).IsEditUnchanged());
        EXPECT_TRUE(plant.GetOnlineValue(second).IsEditUnchanged());
    }
}

TEST_F(DeviceMethodsTests, KeepTheSetpointInItsRange)
{
    Plant plant;
    for (const auto& [setpoint, limited] : {std::pair(-5, 0), {120, 110}, {50, 50}}) {
        plant.GetOnlineValue(vSp).SetFloat(static_cast<float>(setpoint));
        plant.Run(u"fPreSP");
        EXPECT_EQ(plant.GetOnlineValue(vSp).GetFloat(), limited);
    }
    plant.GetOnlineValue(vSpUnit).SetNumber(39); // mA
    plant.GetOnlineValue(vSp).SetFloat(42);
    plant.Run(u"fPreSP");
    EXPECT_FLOAT_EQ(plant.GetOnlineValue(vSp).GetFloat(), 21.6F);
}
