#include "platform/files/Paths.h"
#include "positioner/ParameterIds.h"
#include "tests/support/MethodFixture.h"

#include <functional>
#include <gmock/gmock.h>

namespace {

using namespace ParameterIds;
using testing::ElementsAreArray;
using testing::StartsWith;

/// A technician who runs one method on a valve.
class Plant final : public MethodFixture
{
public:
    using MethodFixture::GetOnlineValue;
    using MethodFixture::instance;
    using MethodFixture::line;
    using MethodFixture::model;
    using MethodFixture::positioner;
    using MethodFixture::Run;
    using MethodFixture::user;

    Plant() { model.GetMethodEnvironment().factoryDefaultGuard = SimulatedPositioner::factoryDefaultGuard; }

    /// What the method has told the device, without the questions for its identity and its status.
    std::vector<std::int32_t> TakeCommands()
    {
        std::vector<std::int32_t> commands = line.TakeCommands();
        std::erase_if(commands, [](std::int32_t command) { return command == 0 || command == 48; });
        return commands;
    }

    /// The last page that says how the method has ended.
    std::string GetOutcome() const
    {
        std::string outcome;
        for (const std::string& page : user.pages) {
            if (page != "You may switch the control loop back to automatic." && page != abortNote + "...")
                outcome = page;
        }
        return outcome;
    }

    /// Until what it has been told is done.
    void WaitForDevice()
    {
        GetClock().Sleep(std::chrono::minutes(3));
        line.LoseAnswers(0, 0);
        line.onExchange = [] {};
        line.DataExchange(0, {});
    }

    double GetStored(std::int32_t id) { return GetOnlineValue(id).GetDouble(ImageView::Stored); }

private:
    const std::string abortNote = "The procedure ends, because the device has refused a command.";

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
    /// What the method was for.
    std::function<bool(SimulatedPositioner&)> isDone = [](SimulatedPositioner&) { return true; };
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

const auto calibration = Sequence({{160}, {128, 2}, {131, 11}, {129, 2}, {128}, {163}, {157}, {161}});
const auto restoration = Sequence({{176},     {128, 4}, {129, 8}, {131, 11}, {133, 4}, {135},    {138}, {142}, {146},
                                   {148, 10}, {151},    {153},    {155},     {157},    {159, 6}, {161}, {163}, {165},
                                   {170, 5},  {172},    {174},    {178},     {181},    {183},    {185}, {188}});

const Case cases[] = {
    // Counters
    {u"fCycleCntReset", "What the device has recorded", {180, 159}, nothing, {}, Holds(vDevDiagParm19, 0)},
    {u"fTravelHistogramReset", "What the device has recorded", {180}},
    {u"fFullClCntReset", "The device is write protected", {180}, protect},
    {u"fOperCntReset", "Answer of the device: The device is busy", std::vector(12, 180), Refuse(180, 32)},

    // Alarms
    {u"fResetCriticalNvmFail", "The message has been reset", {190}},
    {u"fResetCriticalNvmFail",
     "The message could not be reset",
     {190, 190, 190},
     Break(&DeviceFaults::hasCriticalMemoryDefect, true)},
    {u"fResetAutoFail", "The message has been reset", {190}, Set(device_specific_status_3, 0x20)},
    {u"fResetCfgChanged", "The message \"Configuration changed\"", {38, 38}, Set(config_change_counter, 99)},
    {u"fResetCfgChanged", "Answer of the device: ", {38, 38}, Refuse(38, 9)},

    // Calibration
    {u"fAuto1", "Calibration Completed", calibration},
    {u"fAuto2", "Calibration Completed", calibration},
    {u"fAuto2", "The device is busy.", {}, Set(device_specific_status_0, 0x04)},
    {u"fAuto2", "Device is in write protect mode", {160}, protect},
    {u"fAuto2", "Failed to start Calibration", {160}, Break(&DeviceFaults::hasAir, false)},
    {u"fAuto2", "Failed to complete Calibration", {160}, Break(&DeviceFaults::upperStop, 30.0)},
    {u"fSpCalib4mA", "The input has been calibrated at 4 mA", {40, 45, 40, 129}},
    {u"fSpCalib20mA", "The input has been calibrated at 20 mA", {40, 46, 40, 129}},
    {u"fSpCalib4mA", "The device is write protected", {40, 40}, protect},
    {u"fSpCalib4mA", "Answer of the device: ", {40, 45, 40}, Refuse(45, 9)},

    // The device as a whole
    {u"device_master_reset", "The device has been restarted", {42}},
    {u"device_master_reset",
     "The device has not come back from its restart",
     {42},
     Break(&DeviceFaults::isNeverReady, true)},
    {u"device_self_test", "The self-test has found no fault", {41}},
    {u"device_self_test", "Answer of the device: ", {41}, Refuse(41, 6)},
    {u"fSelfTest", "Answer of the device: ", {41}, Refuse(41, 6)},
    {u"fFactoryDefault", "The factory settings have been restored", restoration},
    {u"fFactoryDefault", "The device is write protected", {176}, protect},
    {u"fFactoryDefault", "The device has refused", {176}, Refuse(176, 12)},
    {u"fFactoryDefault", "The device has not finished", {176}, Break(&DeviceFaults::isNeverReady, true)},

    // Status simulation and categories
    {u"SimulationEnable", "The simulation is being started", {526}},
    {u"SimulationEnable", "The device is write protected", {526}, protect},
    {u"fSet_ne107_config", "The categories have been written", {15, 523, 523, 524, 524, 523, 523}},
    {u"fSet_ne107_config", "The device is write protected", {15}, protect},
    {u"fSet_ne107_config", "Answer of the device: ", {15, 523}, Refuse(523, 5)},
    {u"fReset_Condensed_Status_Map", "All categories", {525, 523, 523}},
    {u"fReset_Condensed_Status_Map", "The device is write protected", {525}, protect},

    // The lock
    {u"lock_unlock_device", "The device is not locked", {76}, nothing, {{"The device is not", {"1"}}}},
    {u"lock_unlock_device",
     "The device is not locked",
     {76, 71, 76, 71, 76},
     nothing,
     {{"The device is not", {"0", "1"}}, {"The device is locked", {"0"}}}},
    {u"lock_unlock_device", "Answer of the device: ", {76, 71}, Set(lock_device_status_code, 0x01)},
};

/// The user reads the texts that are installed.
class ServiceMethodsTests : public testing::Test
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

TEST_F(ServiceMethodsTests, EndAsTheyShould)
{
    for (const Case& expected : cases) {
        SCOPED_TRACE(ToUtf8(expected.method) + ": " + expected.outcome);
        Plant plant;
        expected.prepare(plant.positioner);
        plant.user.answers = expected.answers;
        plant.Run(expected.method);
        EXPECT_THAT(plant.GetOutcome(), StartsWith(expected.outcome));
        EXPECT_THAT(plant.TakeCommands(), ElementsAreArray(expected.commands));
        EXPECT_EQ(plant.user.endedRuns, 1);
        EXPECT_TRUE(expected.isDone(plant.positioner));
        EXPECT_TRUE(plant.positioner.IsInService() || plant.positioner.GetFaults().isNeverReady);
    }
}

// A valve that stands still after a calibration, or a device that keeps what only this method was to know, would be
// noticed late.
TEST_F(ServiceMethodsTests, LeaveTheValveAsItWasWhateverInterruptsThem)
{
    struct Interruption
    {
        std::string name;
        std::function<void(Plant&)> strike;
    };
    const Interruption interruptions[] = {
        {"cancel", [](Plant& plant) { plant.model.GetOperations().CancelMethod(); }},
        {"end of the instance", [](Plant& plant) { plant.model.GetOperations().CloseMethod(); }},
        {"lost answer", [](Plant& plant) { plant.line.LoseAnswers(0); }},
        {"dead line for a while", [](Plant& plant) { plant.line.LoseAnswers(0, 2); }},
    };
    for (const std::u16string_view method :
         {u"fAuto2", u"fSpCalib4mA", u"fFactoryDefault", u"device_master_reset", u"fSet_ne107_config"}) {
        for (const auto& [name, strike] : interruptions) {
            bool hasStruck = true;
            // What comes later only reads.
            for (int place = 0; hasStruck && place < 25; ++place) {
                SCOPED_TRACE(ToUtf8(method) + ", " + name + " at exchange " + std::to_string(place));
                Plant plant;
                int exchanges = 0;
                hasStruck = false;
                plant.line.onExchange = [&, &strike = strike] {
                    if (exchanges++ != place)
                        return;
                    hasStruck = true;
                    strike(plant);
                };
                plant.Run(method);
                EXPECT_EQ(plant.user.endedRuns, 1);
                plant.WaitForDevice();
                EXPECT_TRUE(plant.positioner.IsInService());
                EXPECT_EQ(plant.GetStored(lvFactoryDefault), 0);
            }
        }
    }
}

// The commands carry all categories, and the data set starts with defaults.
TEST_F(ServiceMethodsTests, WriteOnlyTheCategoriesThatTheUserHasChosen)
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

TEST_F(ServiceMethodsTests, SimulateTheStatusByteThatTheUserSets)
{
    const std::pair<std::u16string_view, std::int32_t> bytes[] = {
        {u"fSetSimDevStatus", device_status},
        {u"fSetSimDevSpecStatus0", device_specific_status_0},
        {u"fSetSimDevSpecStatus1", device_specific_status_1},
        {u"fSetSimDevSpecStatus2", device_specific_status_2},
        {u"fSetSimDevSpecStatus3", device_specific_status_3},
        {u"fSetSimDevSpecStatus4", device_specific_status_4},
        {u"fSetSimDevSpecStatus5", device_specific_status_5},
        {u"fSetExtendedFldDevStatus", extended_fld_device_status},
        {u"fSetStandardizedStatus0", standardized_status_0},
        {u"fSetStandardizedStatus1", standardized_status_1},
    };
    Plant plant;
    plant.user.answers["Choose the bits"] = {"5"};
    plant.Run(u"SimulationEnable");
    for (const auto& [method, statusByte] : bytes) {
        plant.Run(method);
        EXPECT_EQ(plant.positioner.GetMemory().GetNumber(statusByte), 5) << ToUtf8(method);
    }
    plant.Run(u"SimulationDisable");
    EXPECT_EQ(plant.positioner.GetMemory().GetNumber(standardized_status_1), 0);
}

TEST_F(ServiceMethodsTests, KeepTheSetpointInItsRange)
{
    Plant plant;
    for (const auto& [setpoint, limited] : {std::pair(-5, 0), {120, 110}, {50, 50}}) {
        plant.GetOnlineValue(vSp).SetFloat(static_cast<float>(setpoint));
        plant.Run(u"fPreSP");
        EXPECT_EQ(plant.GetOnlineValue(vSp).GetFloat(), limited);
    }
}
