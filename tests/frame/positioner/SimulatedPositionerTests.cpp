/*
 * Checks the simulated positioner in three ways: against bytes worked out by hand, against the
 * driver's own command tables and parameters, and by sequences of commands that affect one
 * another. Tests talk to the device through Send, and reach into its memory or faults to set up a
 * state directly. ForEachTransaction leads the walks over the tables. Each test starts with a new
 * device, whose first answer reports a cold start, whose configuration counter is 18 and whose
 * valve stands at 50 %.
 */
#include "device_model/CommandAssembler.h"
#include "device_model/CommandSelector.h"
#include "device_model/PrimitiveParameter.h"
#include "frame/positioner/CommandData.h"
#include "frame/positioner/StartValues.h"
#include "positioner/CommandInitializer.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/ParameterIds.h"
#include "positioner/commands/CommandTables.h"
#include "tests/device_model/DataSetFixture.h"
#include "tests/frame/positioner/PositionerLine.h"

#include <algorithm>
#include <string>
#include <utility>

namespace {

using namespace ParameterIds;
using namespace std::chrono_literals;
using Bytes = PositionerLine::Bytes;

enum : std::uint8_t
{
    InvalidSelection = 2,
    TooLarge = 3,
    TooSmall = 4,
    TooFewBytes = 5,
    WriteProtected = 7,
    NotImplemented = 64,
};

// Bits of the device status. Tests compare the whole byte, so an additional bit fails them, too.
enum : std::uint8_t
{
    CurrentFixed = 0x08,
    MoreStatus = 0x10,
    ColdStart = 0x20,
    ConfigurationChanged = 0x40,
};

template <typename Function>
void ForEachTransaction(Function function)
{
    for (const CommandTable* table : deviceCommands) {
        for (const CommandDefinition& definition : *table) {
            for (std::size_t i = 0; i < definition.uses.size(); ++i) {
                // The first transaction counts even without response items, as for a command that
                // answers with no data. A later one counts only if it has some.
                if (i == 0 || !definition.command.transactions[i].response.empty())
                    function(definition, static_cast<std::int32_t>(i));
            }
        }
    }
}

class SimulatedPositionerTests : public PositionerLine, public DataSetFixture
{
};

} // namespace

// The bytes are worked out by hand. The command tables would only confirm their own faults.
TEST_F(SimulatedPositionerTests, AnswersWithTheBytesOfTheManual)
{
    const std::pair<std::int32_t, std::uint8_t> status[] = {
        {734, 0x01}, {735, 0x02}, {736, 0x04}, {737, 0x80}, {738, 0x10},
        {739, 0x03}, {343, 0x02}, {701, 0x40}, {702, 0x08}, // 343 is what a master adds to the extended status
    };

    const struct
    {
        std::int32_t command;
        Bytes request;
        Bytes answer;
    } cases[] = {
        {0, {}, {0xFE, 0xB4, 0x0B, 5, 7, 1, 12, 0x18, 0x02, 0x12, 0x61, 0x26, 5, 7, 0, 18, 0, 0, 180, 0, 180, 1}},
        {1, {}, {57, 0x42, 0x48, 0, 0}},
        {2, {}, {0x41, 0x40, 0, 0, 0x42, 0x48, 0, 0}},
        {3, {}, {0x41, 0x40, 0, 0, 57, 0x42, 0x48, 0, 0, 57, 0x42, 0x48, 0, 0, 57, 0, 0, 0, 0, 32, 0x41, 0xC0, 0, 0}},
        {9,
         {0, 1, 2, 3, 4, 5, 6, 0},
         {0,                                   //
          0, 91, 57,   0x42, 0x48, 0, 0, 0xC0, //
          1, 0,  57,   0,    0,    0, 0, 0xC0, //
          2, 0,  251,  0x42, 0x40, 0, 0, 0xC0, //
          3, 0,  251,  0x40, 0x50, 0, 0, 0xC0, //
          4, 0,  57,   0x42, 0x48, 0, 0, 0xC0, //
          5, 0,  32,   0x41, 0xC0, 0, 0, 0xC0, //
          6, 0,  57,   0x42, 0x48, 0, 0, 0xC0, //
          0, 91, 57,   0x42, 0x48, 0, 0, 0xC0, //
          0, 0,  0x7D, 0}},
        {13, {}, {0x19, 0x6B, 0x71, 0xCB, 0x0C, 0xE0,                                     // FV-1203
                  0x18, 0x51, 0x44, 0x81, 0x70, 0x54, 0x15, 0x28, 0x16, 0x04, 0xC5, 0x85, // FEED WATER VALVE
                  14,   5,    123}},
        {15, {}, {251, 0, 57, 0x42, 0xC8, 0, 0, 0, 0, 0, 0, 0x3F, 0, 0, 0, 0, 250, 0}},
        {20, {}, {'P', 'L', 'A', 'N', 'T', ' ', '1', ' ', '/', ' ', 'U', 'N', 'I', 'T', ' ', '1',
                  '2', ' ', '/', ' ', 'F', 'V', '-', '1', '2', '0', '3', 0,   0,   0,   0,   0}},
    };
    for (const auto& [command, request, answer] : cases)
        EXPECT_EQ(Send(command, request).data, answer) << command;

    for (const auto& [id, bits] : status)
        device.GetMemory().SetNumber(id, bits);
    // In byte 6, 0x02 is the stored part, and 0x08 is the health that the device works out from
    // the other bits. Byte 7 stays 0.
    EXPECT_EQ(Send(48).data, (Bytes{0x01, 0x02, 0x04, 0x80, 0x10, 0x03, 0x0A, 0, 0x40, 0x08}));
}

// The driver reads everything, and must get what the device holds.
TEST_F(SimulatedPositionerTests, GivesTheDriverAllItsValues)
{
    CHARTParameterInitializer(memory, &services).Initialize();
    CCommandAssembler assembler(services, parameters);
    CCommandSelector selector(services);
    CCommandInitializer(assembler, selector).Initialize();

    // Command 50 names the variables for the answers to other commands.
    assembler.DisassembleResponse({50, 0}, Send(50).data, nullptr);

    std::size_t count = 0;
    // A failed ASSERT leaves just this lambda, so the next transactions are still checked.
    ForEachTransaction([&](const CommandDefinition& definition, std::int32_t transaction) {
        if (definition.uses[static_cast<std::size_t>(transaction)] != CommandUse::Read)
            return;
        const CCommandIdentifier identifier(definition.command.number, transaction);
        SCOPED_TRACE(definition.command.number);
        const HartReply reply = Send(definition.command.number, assembler.AssembleRequest(identifier));
        ASSERT_EQ(reply.responseCode, Success);
        // A wrong length would shift the items, so it is checked before the answer is taken apart.
        ASSERT_EQ(reply.data.size(), assembler.GetResponseLength(identifier));
        assembler.DisassembleResponse(identifier, reply.data, nullptr);

        for (const CTransactionItem& item :
             definition.command.transactions[static_cast<std::size_t>(transaction)].response) {
            if (item.constant)
                continue;
            // Both sides must hold the same bytes. The device keeps them in the order of the line,
            // so a value that the driver keeps the other way round is reversed first. Constants
            // have no parameter to compare.
            const std::int32_t id = device.GetMemory().FindParameter(item).value();
            const CPrimitiveParameter& parameter = memory.GetPrimitiveParameter(id);
            auto value = parameter.GetRawValue();
            if (parameter.IsReversedOnWire())
                std::reverse(value.begin(), value.end());
            EXPECT_TRUE(std::ranges::equal(value, device.GetMemory().GetBytes(id))) << id;
            ++count;
        }
    });
    // Guards against a walk that compares next to nothing and so passes.
    EXPECT_GT(count, 300U);
}

TEST_F(SimulatedPositionerTests, StartsWithValuesThatItWouldTakeItself)
{
    ForEachTransaction([&](const CommandDefinition& definition, std::int32_t transaction) {
        const TransactionItems items = definition.command.transactions[static_cast<std::size_t>(transaction)].response;
        // Stores each answer back as if it were a request, which fails for a start value that the
        // device would refuse. A fresh copy for each transaction keeps one from affecting the
        // next.
        DeviceMemory copy = GetStartValues();
        const auto fault = StoreRequest(copy, items, CreateAnswer(copy, items));
        EXPECT_FALSE(fault) << definition.command.number << ": item " << (fault ? fault->item : 0);
    });
}

TEST_F(SimulatedPositionerTests, ReadsReturnWhatWasWritten)
{
    const struct
    {
        std::int32_t write;
        Bytes data;
        std::int32_t read;
        Bytes request = {};
    } cases[] = {
        {19, {1, 2, 3}, 16},
        {18, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 29, 2, 124}, 13},
        {51, {6, 5, 4, 3}, 50},
        {132, {2, 0, 45}, 131, {2}},      // the third control parameter
        {149, {3, 0xFF, 0xEC}, 148, {3}}, // a negative limit
        {147, {0x80, 0x01, 0, 0xFF, 0, 0}, 146},
        {6, {5, 0}, 7},
    };
    // The answer to a write repeats its data. Where a command has an index, the read needs it as
    // its request: control parameter 2 is written with {2, 0, 45} and read with {2}. The negative
    // limit 0xFFEC is -20.
    for (const auto& [write, data, read, request] : cases) {
        EXPECT_EQ(Send(write, data).data, data) << write;
        EXPECT_EQ(Send(read, request).data, data) << read;
    }

    // The map starts with its first entry and the number of entries, then packs two entries into a
    // byte: 48 entries take 24 bytes, 26 in all. The 40 entries from 48 on take 2 + 20 = 22 bytes.
    Bytes statusMap(26, 0x14);
    statusMap[0] = 0;
    statusMap[1] = 48;
    EXPECT_EQ(SendForCode(524, statusMap), Success);
    EXPECT_EQ(Send(523, {0, 48}).data, statusMap);
    EXPECT_EQ(Send(523, {48, 40}).data.size(), 22U);
    EXPECT_EQ(SendForCode(525), Success);
    EXPECT_NE(Send(523, {0, 48}).data, statusMap);
}

TEST_F(SimulatedPositionerTests, RefusesWhatIsWrong)
{
    // Some cases lie just beyond a valid one: day 29 of month 2 in year 124 is accepted in the
    // test above, and day 30 is refused here. A calibration value has the index 1 elsewhere, and 8
    // is refused.
    const struct
    {
        std::int32_t command;
        Bytes data;
        std::uint8_t code;
    } cases[] = {
        {4, {}, NotImplemented},
        {528, {}, NotImplemented},
        {6, {1}, TooFewBytes},
        {6, {64, 1}, InvalidSelection},
        {18, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 30, 2, 124}, 9},
        {38, {0, 99}, 9},
        {40, {0x41, 0xC8, 0, 0}, TooLarge}, // 25 mA
        {40, {0x7F, 0xC0, 0, 0}, TooLarge}, // not a number
        {45, {0x40, 0x80, 0, 0}, 9},        // the current isn't fixed
        {48, {1, 0, 0, 0, 0, 0, 0, 0, 0, 0}, 14},
        {59, {4}, TooSmall},
        {71, {4}, 10},
        {79, {7, 1, 57, 0, 0, 0, 0, 0xC0}, 17},
        {79, {6, 2, 57, 0, 0, 0, 0, 0xC0}, 10},
        {79, {6, 1, 32, 0, 0, 0, 0, 0xC0}, 18},
        {129, {8}, InvalidSelection},
        {132, {16, 0, 1}, InvalidSelection},
        {132, {1, 0, 0}, TooSmall},
        {137, {2, 0, 0}, InvalidSelection},
        {145, {4}, InvalidSelection},
        {176, {0, 0}, 12},
        {523, {7, 3}, 8},
    };
    // A refusal must leave no trace: the stored text and date stay the same, the answer has no
    // data, and the configuration flag isn't set.
    const auto before = Send(13).data;
    for (const auto& [command, data, code] : cases) {
        const HartReply reply = Send(command, data);
        EXPECT_EQ(reply.responseCode, code) << command;
        EXPECT_TRUE(reply.data.empty()) << command;
    }
    EXPECT_EQ(Send(13).data, before);
    EXPECT_EQ(GetStatus(), 0);
    // Send adds both bytes of a long number, so half a number has to go to the device directly.
    EXPECT_EQ(device.Execute(31, Bytes{2}).responseCode, TooFewBytes);
}

TEST_F(SimulatedPositionerTests, AnswersOnlyWithCodesThatTheCommandHas)
{
    const auto check = [&](const CommandDefinition& definition, std::string_view state) {
        // Four fillings and three sizes give 12 requests for each transaction in each of the three
        // states. They needn't make sense; the code in the answer must merely be on the command's
        // list.
        for (const std::uint8_t filling : {0, 1, 0x7F, 0xFF}) {
            for (const std::size_t size : {0, 1, 64}) {
                const std::uint8_t code = SendForCode(definition.command.number, Bytes(size, filling));
                // Commands 11 and 21 look for a device by its tag, and these bytes name another
                // one, so their list of codes isn't binding here.
                const bool isOtherTag = definition.command.number == 11 || definition.command.number == 21;
                EXPECT_TRUE(isOtherTag || definition.command.FindResponseCode(code))
                    << state << ", command " << definition.command.number << ": " << int(code);
                // A request may have begun a restart, a calibration or a test. Three minutes
                // outlast even a calibration of 130 s, and command 137 leaves test mode. Otherwise
                // the following requests would just find the device busy.
                if (!device.IsInService()) {
                    clock.Advance(3min);
                    Send(137, {0, 0, 0});
                }
            }
        }
    };
    ForEachTransaction([&](const CommandDefinition& definition, std::int32_t) {
        device.GetMemory() = GetStartValues();
        check(definition, "free");
        device.GetMemory() = GetStartValues();
        device.GetMemory().SetNumber(write_protect, 1);
        check(definition, "protected");
        device.GetMemory() = GetStartValues();
        device.GetMemory().SetNumber(lock_device_status_code, 1);
        check(definition, "locked");
    });
}

TEST_F(SimulatedPositionerTests, ObeysItsWriteProtection)
{
    EXPECT_EQ(SendForCode(177, {1}), Success);
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), WriteProtected);
    EXPECT_EQ(SendForCode(525), WriteProtected);
    EXPECT_EQ(SendForCode(16), Success);
    // Command 177 must work while the protection is on, or no master could take it off.
    EXPECT_EQ(SendForCode(177, {0}), Success);
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), Success);
}

TEST_F(SimulatedPositionerTests, ObeysItsLock)
{
    constexpr std::uint8_t accessRestricted = 16;
    constexpr std::uint8_t cannotLock = 11;

    // Our own lock stops only other masters, unless it is for all.
    EXPECT_EQ(SendForCode(71, {1}), Success);
    EXPECT_EQ(Send(76).data, Bytes{0x05});
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), Success);
    // Lock 3 shuts out the master that set it, too, but he can still remove it.
    EXPECT_EQ(SendForCode(71, {3}), Success);
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), accessRestricted);
    EXPECT_EQ(SendForCode(71, {0}), Success);
    EXPECT_EQ(Send(76).data, Bytes{0});

    // Status 1 lacks the 0x04 that command 76 gave for our own lock. That makes it someone else's,
    // which we can neither pass nor remove, though reads still work.
    device.GetMemory().SetNumber(lock_device_status_code, 1); // by another master
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), accessRestricted);
    EXPECT_EQ(SendForCode(42), accessRestricted);
    EXPECT_EQ(SendForCode(71, {0}), cannotLock);
    EXPECT_EQ(SendForCode(16), Success);
}

TEST_F(SimulatedPositionerTests, ReportsItsStatus)
{
    EXPECT_EQ(GetStatus(), ColdStart);
    EXPECT_EQ(GetStatus(), 0);

    // A write sets the flag and increments the counter. A master clears the flag by sending the right counter.
    EXPECT_EQ(Send(19, {1, 2, 3}).deviceStatus, ConfigurationChanged);
    // The counter goes from 18 to 19 with the write, so 18 is out of date and leaves the flag set.
    EXPECT_EQ(SendForCode(38, {0, 18}), 9);
    EXPECT_EQ(GetStatus(), ConfigurationChanged);
    EXPECT_EQ(Send(38, {0, 19}).deviceStatus, 0);

    // More status is available until the master repeats what it has read.
    device.GetMemory().SetNumber(device_specific_status_0 + 2, 1);
    EXPECT_EQ(GetStatus(), MoreStatus);
    // Reading the status isn't enough: the flag goes when the same bytes come back in a request.
    const auto status = Send(48);
    EXPECT_EQ(status.deviceStatus, MoreStatus);
    EXPECT_EQ(Send(48, status.data).deviceStatus, 0);
    EXPECT_EQ(Send(190, {24}).deviceStatus, MoreStatus);
    EXPECT_EQ(Send(48).data, Bytes(10, 0));
    EXPECT_EQ(GetStatus(), MoreStatus) << "the alarm has gone, which is news, too";
    Send(48, Bytes(10, 0));

    EXPECT_EQ(Send(40, {0x41, 0, 0, 0}).deviceStatus, CurrentFixed);
    EXPECT_EQ(Send(42).deviceStatus, MoreStatus) << "the fixed current was a function check";
    // Command 0 answers during the restart, so the new cold start shows at once.
    EXPECT_EQ(GetStatus(), ColdStart);
}

TEST_F(SimulatedPositionerTests, ReportsOnlyTheGravestCategoryAsItsHealth)
{
    constexpr std::uint8_t maintenanceRequired = 0x01;
    constexpr std::uint8_t failure = 0x08;
    constexpr std::uint8_t outOfSpec = 0x10;
    constexpr std::uint8_t functionCheck = 0x20;
    const auto getHealth = [&] { return Send(48).data.at(6); };
    EXPECT_EQ(getHealth(), 0);

    // Causes are added from the mildest to the gravest category, and byte 6 must show the latest
    // alone each time.
    DeviceMemory& stored = device.GetMemory();
    stored.SetBits(device_specific_status_0 + 2, 0x01, true); // the partial stroke test has failed
    EXPECT_EQ(getHealth(), maintenanceRequired);
    stored.SetBits(device_specific_status_0 + 1, 0x80, true); // deviation for too long
    EXPECT_EQ(getHealth(), outOfSpec);
    EXPECT_EQ(SendForCode(40, {0x41, 0, 0, 0}), Success);
    EXPECT_EQ(getHealth(), functionCheck);
    device.GetFaults().hasMalfunction = true;
    EXPECT_EQ(getHealth(), failure);

    device.GetFaults().hasMalfunction = false;
    EXPECT_EQ(SendForCode(40, {0, 0, 0, 0}), Success);
    EXPECT_EQ(getHealth(), outOfSpec);

    // While a master simulates the status, the health follows from what he simulates. He can also add a category.
    constexpr std::uint8_t deviationTooLong = 23;
    // Command 527 numbers the bits as 8 + 8 * byte + bit: 23 is bit 7 of byte 1, set above, and 12
    // is bit 4 of byte 0.
    constexpr std::uint8_t sensorAboveLimit = 12;
    EXPECT_EQ(SendForCode(526, {1}), Success);
    EXPECT_EQ(SendForCode(527, {sensorAboveLimit, 1}), Success);
    EXPECT_EQ(getHealth(), failure);
    EXPECT_EQ(SendForCode(527, {sensorAboveLimit, 0}), Success);
    EXPECT_EQ(SendForCode(527, {deviationTooLong, 0}), Success);
    // The simulation began with the real bits, so the failed stroke test remains when the other
    // two are cleared.
    EXPECT_EQ(getHealth(), maintenanceRequired);
    // 61 is bit 5 of byte 6, the function check itself. It is added to the category that follows
    // from the other bits, so two show at once.
    EXPECT_EQ(SendForCode(527, {61, 1}), Success);
    EXPECT_EQ(getHealth(), maintenanceRequired | functionCheck);
    EXPECT_EQ(SendForCode(526, {0}), Success);
    EXPECT_EQ(getHealth(), outOfSpec);

    // Entry 23 of the map decides what the deviation means for the health. Without its effect, the
    // stroke test is the gravest cause left.
    stored.SetNumber(statusmap_variable_023, 0); // no effect
    EXPECT_EQ(getHealth(), maintenanceRequired);
}

TEST_F(SimulatedPositionerTests, SimulatesStatusBits)
{
    EXPECT_EQ(SendForCode(527, {8, 1}), 16);
    EXPECT_EQ(SendForCode(526, {1}), Success);
    EXPECT_EQ(SendForCode(527, {8, 1}), Success);
    // 87 is the last bit there is, bit 7 of byte 9; 88 would need an eleventh byte. Together with
    // bit 0, the sign of a simulation, byte 9 becomes 0x81.
    EXPECT_EQ(SendForCode(527, {87, 1}), Success);
    EXPECT_EQ(SendForCode(527, {88, 1}), InvalidSelection);
    EXPECT_EQ(Send(48).data, (Bytes{1, 0, 0, 0, 0, 0, 0x20, 0, 0, 0x81})) << "the last bit says that this is simulated";
    EXPECT_EQ(SendForCode(527, {80, 0}), Success);
    EXPECT_EQ(Send(48).data.at(9), 0x81) << "nobody can hide that";
    EXPECT_EQ(SendForCode(526, {0}), Success);
    EXPECT_EQ(Send(48).data, Bytes(10, 0));
}

TEST_F(SimulatedPositionerTests, MovesWithTime)
{
    const auto read = [&](std::int32_t id) {
        // The command makes the device catch up with the clock, so its memory holds the values of
        // this moment.
        Send(3);
        return device.GetMemory().GetNumber(id);
    };
    constexpr std::int32_t position = 4;
    constexpr std::int32_t setpoint = 79;
    constexpr std::int32_t operatingTime = 171;

    EXPECT_EQ(read(position), 50);
    const double start = read(operatingTime);
    clock.Advance(15s);
    EXPECT_NEAR(read(setpoint), 55, 0.001);
    EXPECT_NEAR(read(position), 55, 0.1);
    EXPECT_EQ(read(operatingTime) - start, 15);

    // The valve follows a setpoint that the master has fixed, but not at once.
    EXPECT_EQ(SendForCode(79, {6, 1, 57, 0x41, 0xA0, 0, 0, 0xC0}), Success); // 20 %
    clock.Advance(500ms);
    // The valve has gone 12.5 % down from 55 % in half a second, and is still on its way to 20 %.
    EXPECT_NEAR(read(position), 42.5, 0.2);
    clock.Advance(20s);
    EXPECT_NEAR(read(position), 20, 0.06);
    EXPECT_NEAR(read(754), 20, 0.06) << "percent of range";

    EXPECT_EQ(SendForCode(79, {6, 0, 57, 0, 0, 0, 0, 0xC0}), Success);
    clock.Advance(20s);
    EXPECT_GT(read(position), 40);
}

TEST_F(SimulatedPositionerTests, RestoresItsSettingsAndCounters)
{
    Send(19, {1, 2, 3});
    constexpr std::uint16_t guard = SimulatedPositioner::factoryDefaultGuard;
    EXPECT_EQ(SendForCode(176, {guard >> 8, guard & 0xFF}), Success);
    clock.Advance(12s);
    // The old number is back in place of 1, 2, 3. The configuration counter isn't restored but
    // goes on: from 18 to 19 with the write, and to 20 with the restoring.
    EXPECT_EQ(Send(16).data, (Bytes{0x00, 0x9D, 0x19}));
    EXPECT_EQ(device.GetMemory().GetNumber(config_change_counter), 20);

    EXPECT_EQ(SendForCode(180, {1}), Success);
    EXPECT_EQ(Send(159, {1}).data, (Bytes{1, 0, 0, 0, 0}));
    EXPECT_EQ(SendForCode(180, {240}), Success);
    // 240 clears what command 150 returns for index 0, which leaves the index and 16 zero bytes.
    // Index 4 keeps its contents.
    EXPECT_EQ(Send(150, {0}).data, Bytes(17, 0));
    EXPECT_NE(Send(150, {4}).data[4], 0);
}

TEST_F(SimulatedPositionerTests, StaysTheSameDeviceWhenItsSettingsAreRestored)
{
    DeviceMemory& stored = device.GetMemory();
    stored.SetNumber(device_id, 77);
    stored.SetNumber(vDevInfoParm00, 51);
    stored.SetNumber(vDevInfoParm01, 1);
    constexpr std::uint16_t guard = SimulatedPositioner::factoryDefaultGuard;
    EXPECT_EQ(SendForCode(176, {guard >> 8, guard & 0xFF}), Success);
    EXPECT_EQ(stored.GetNumber(device_id), 77);
    EXPECT_EQ(stored.GetNumber(vDevInfoParm00), 51);
    EXPECT_EQ(stored.GetNumber(vDevInfoParm01), 1);
}

TEST_F(SimulatedPositionerTests, TakesLongCalibrationValuesOnlyWithALongPositionSensor)
{
    const Bytes upperEnd = {1, 0xFF, 0xFF};
    EXPECT_EQ(SendForCode(130, upperEnd), TooLarge);
    device.GetMemory().SetNumber(vDevInfoParm01, 1);
    EXPECT_EQ(SendForCode(130, upperEnd), Success);
    EXPECT_EQ(Send(129, {1}).data, upperEnd);
}

TEST_F(SimulatedPositionerTests, MisbehavesAsATestSays)
{
    // Two refusals are ordered, so the third command gets through.
    device.Refuse(Busy, 2);
    EXPECT_EQ(SendForCode(19, {1, 2, 3}), Busy);
    EXPECT_EQ(SendForCode(523, {0, 48}), Busy);
    EXPECT_EQ(Send(16).data, (Bytes{0x00, 0x9D, 0x19})) << "nothing was written";

    // A changed length holds for one answer: 3 bytes become 2, then 5, then 3 again.
    device.ChangeLength(-1);
    EXPECT_EQ(Send(16).data.size(), 2U);
    device.ChangeLength(2);
    EXPECT_EQ(Send(16).data.size(), 5U);
    EXPECT_EQ(Send(16).data.size(), 3U);
}
