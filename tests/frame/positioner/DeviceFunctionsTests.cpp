/*
 * Checks what the simulated positioner does over time: restarts, calibrations, test strokes,
 * alarms, counters and the trim of its input. A test sends a command, advances the manual clock,
 * and then reads the outcome from the status bytes, the log, the records or the stored samples.
 * Faults are switched on in the device itself, not by a command. Cases in a loop share one device,
 * so what one leaves behind is there for the next, and their order can matter.
 */
#include "positioner/ParameterIds.h"
#include "tests/frame/positioner/PositionerLine.h"

#include <functional>
#include <initializer_list>

namespace {

using namespace ParameterIds;
using namespace std::chrono_literals;
using Bytes = PositionerLine::Bytes;

/// Returns the bytes of two-byte numbers.
Bytes Words(std::initializer_list<int> values)
{
    Bytes bytes;
    for (const int value : values) {
        // High byte first: 1000 is 0x03E8 and becomes 03 E8. The casts cut off higher bits, so
        // values up to 65,535 fit, such as the 60,000 samples below.
        bytes.push_back(static_cast<std::uint8_t>(value >> 8));
        bytes.push_back(static_cast<std::uint8_t>(value));
    }
    return bytes;
}

class DeviceFunctionsTests : public PositionerLine, public testing::Test
{
protected:
    /// Returns byte `index` of the device-specific status.
    std::uint8_t ReadStatusByte(std::size_t index) { return Send(48).data.at(index); }

    /// Returns the subject of the last log entry of this kind.
    int FindInLog(int kind)
    {
        // Command 167 gives the number of entries, and command 168 one entry by its index, the
        // newest last. Searching from the end finds the latest of this kind. Two bytes can't give
        // a negative subject, so -1 is free to mean that there is none.
        for (int i = Send(167).data.at(0) - 1; i >= 0; --i) {
            const Bytes entry = Send(168, {static_cast<std::uint8_t>(i)}).data;
            if ((entry.at(5) << 8 | entry.at(6)) == kind)
                return entry.at(7) << 8 | entry.at(8);
        }
        return -1;
    }

    void EnterTestMode(std::uint8_t function, int ramp = 0, int samples = 60'000)
    {
        EXPECT_EQ(SendForCode(137, {1, function, 6}), Success);
        Bytes settings = {6, 4, 0, 250, 250};
        // Four words follow the five bytes, 13 bytes in all. The ramp, sent twice, is in tenths of
        // a percent per second, with 0 for a jump. 100 is the time between samples in
        // milliseconds, so a second gives ten samples.
        const Bytes words = Words({ramp, ramp, 100, samples});
        settings.insert(settings.end(), words.begin(), words.end());
        EXPECT_EQ(SendForCode(139, settings), Success);
    }
    void SetPoint(int percent) { EXPECT_EQ(SendForCode(140, Words({10 * percent, 0})), Success); }
    void LeaveTestMode() { EXPECT_EQ(SendForCode(137, {0, 0, 0}), Success); }

    struct Sample
    {
        int target;
        int position;
        bool operator==(const Sample&) const = default;
    };
    std::vector<Sample> ReadSamples()
    {
        // Byte 2 holds the number of samples, and each takes four bytes from byte 3 on: sample 1
        // has its target at 7 and its position at 9. Reading takes the samples out of the device.
        const Bytes data = Send(141).data;
        std::vector<Sample> samples(data.at(2));
        const auto word = [&](std::size_t at) { return static_cast<std::int16_t>(data.at(at) << 8 | data.at(at + 1)); };
        for (std::size_t i = 0; i < samples.size(); ++i)
            samples[i] = {word(3 + 4 * i), word(5 + 4 * i)};
        return samples;
    }

    /// Moves the valve from 100 % to 90 % and back, and holds it for 5 s at each point. Stops when the device reports
    /// that the test has failed.
    void RunStrokeTest(std::chrono::seconds movement = 65s)
    {
        const std::pair<int, std::chrono::seconds> phases[] = {
            {100, 5s}, {90, movement}, {90, 5s}, {100, movement}, {100, 5s}};
        for (const auto& [percent, duration] : phases) {
            SetPoint(percent);
            // Steps of a second let the status be read all along, so a failure ends the run when
            // it shows, not at the end of a phase. Without one, the phases last 145 s by default.
            for (std::chrono::seconds time = 0s; time < duration; time += 1s) {
                clock.Advance(1s);
                if (ReadStatusByte(2) & 0x01)
                    return;
            }
        }
    }
};

TEST_F(DeviceFunctionsTests, AreBusyForAWhile)
{
    constexpr std::uint8_t guard[] = {SimulatedPositioner::factoryDefaultGuard >> 8,
                                      SimulatedPositioner::factoryDefaultGuard & 0xFF};
    const struct
    {
        std::int32_t command;
        Bytes data;
        std::chrono::seconds duration;
    } cases[] = {{42, {}, 3s}, {41, {}, 5s}, {176, {guard[0], guard[1]}, 12s}};
    for (const auto& [command, data, duration] : cases) {
        SCOPED_TRACE(command);
        EXPECT_EQ(SendForCode(command, data), Success);
        // One second before the end the device must still be busy, and at the end no longer:
        // command 176 is checked after 11 s and after 12 s. Meanwhile command 0 answers in full,
        // and command 48 has a code of its own.
        clock.Advance(duration - 1s);
        EXPECT_EQ(Send(0).data.size(), 22U);
        EXPECT_EQ(SendForCode(48), UpdateInProgress);
        EXPECT_EQ(SendForCode(3), Busy);
        EXPECT_FALSE(device.IsInService());
        clock.Advance(1s);
        EXPECT_EQ(SendForCode(48), Success);
        EXPECT_EQ(SendForCode(3), Success);
        EXPECT_TRUE(device.IsInService());
    }

    // This comes last because the device doesn't return to service any more.
    device.GetFaults().isNeverReady = true;
    EXPECT_EQ(SendForCode(41), Success);
    clock.Advance(1h);
    EXPECT_EQ(SendForCode(48), UpdateInProgress);
}

TEST_F(DeviceFunctionsTests, CalibrateTheValve)
{
    constexpr std::uint8_t isRunning = 0x02;
    constexpr std::uint8_t failureBit = 0x20;
    const struct
    {
        const char* name;
        std::uint8_t mode;
        std::chrono::seconds duration;
        std::function<void(DeviceFaults&)> breakDevice;
        bool hasSucceeded;
    } cases[] = {
        {"stop at 30 %", 0, 130s, [](DeviceFaults& faults) { faults.upperStop = 30; }, false},
        {"healthy", 0, 130s, [](DeviceFaults&) {}, true},
        {"drift", 1, 40s, [](DeviceFaults& faults) { faults.zeroDrift = 6; }, true},
        {"hardly any air", 1, 40s, [](DeviceFaults& faults) { faults.openingSpeed = 0.1; }, false},
    };
    // A failure comes first, so the healthy case also shows that a success clears the failure bit.
    for (const auto& [name, mode, duration, breakDevice, hasSucceeded] : cases) {
        SCOPED_TRACE(name);
        device.GetFaults() = {};
        breakDevice(device.GetFaults());
        EXPECT_EQ(SendForCode(160, {mode}), Success);
        EXPECT_EQ(ReadStatusByte(0), isRunning);
        clock.Advance(duration - 1s);
        EXPECT_EQ(ReadStatusByte(0), isRunning);
        EXPECT_EQ(SendForCode(16), Success);
        EXPECT_EQ(SendForCode(19, {1, 2, 3}), Busy);
        EXPECT_EQ(SendForCode(137, {1, 3, 6}), Busy);
        clock.Advance(1s);
        EXPECT_EQ(ReadStatusByte(0), 0);
        EXPECT_EQ(ReadStatusByte(3) & failureBit, hasSucceeded ? 0 : failureBit);
        EXPECT_EQ(FindInLog(0x1200), hasSucceeded ? 0x0101 : 0x0102);
        EXPECT_TRUE(device.IsInService());
    }
    // The last calibration failed, so this is still the zero that the drift case found: 960 - 812
    // = 148 for a drift of 6 %.
    EXPECT_EQ(Send(129, {0}).data, (Bytes{0, 960 >> 8, 960 & 0xFF})) << "812, and 6 % of the sensor's span";

    // Without air the command is accepted, but no calibration is running afterwards.
    device.GetFaults() = {.hasAir = false};
    EXPECT_EQ(SendForCode(160, {0}), Success);
    EXPECT_EQ(ReadStatusByte(0), 0);
}

TEST_F(DeviceFunctionsTests, RecordASteppedTest)
{
    EnterTestMode(3, 0, 25);
    EXPECT_EQ(ReadStatusByte(0), 0x08);
    EXPECT_TRUE(ReadSamples().empty());

    SetPoint(100);
    clock.Advance(1s);
    const auto first = ReadSamples();
    ASSERT_EQ(first.size(), 10U);
    EXPECT_EQ(first[0].target, 1000);
    EXPECT_NEAR(first[0].position, 520, 1) << "20 % a second, from the middle";
    EXPECT_NEAR(first[9].position, 700, 1);

    // The device keeps all samples until they are read, but no more than the master asked for.
    clock.Advance(1min);
    // A minute would give 600 samples, but 25 were asked for. An answer carries up to ten, so they
    // arrive as 10, 10 and 5.
    EXPECT_EQ(ReadSamples().size(), 10U);
    EXPECT_EQ(ReadSamples().size(), 5U);
    EXPECT_EQ(ReadSamples().size(), 0U);

    // A new target starts a new recording, though the last one had used up its 25 samples.
    SetPoint(0);
    clock.Advance(200ms);
    EXPECT_EQ(ReadSamples().size(), 2U);
    LeaveTestMode();
    EXPECT_EQ(FindInLog(0x1200), 0x0303) << "aborted";
    EXPECT_EQ(ReadStatusByte(0), 0);
    EXPECT_TRUE(device.IsInService());
    clock.Advance(30s);
    // The command makes the device catch up with the clock before its position is read directly.
    Send(0);
    EXPECT_GT(device.GetPosition(), 40);
}

TEST_F(DeviceFunctionsTests, RampTheTarget)
{
    EnterTestMode(35, 100); // 10 % a second
    SetPoint(60);
    clock.Advance(1s);
    // The fifth sample is taken after 0.5 s: 50 % and half of 10 % make 55 %.
    EXPECT_EQ(ReadSamples().at(4).target, 550);
    EXPECT_EQ(SendForCode(139, {6, 4, 0, 250, 250, 0, 0, 0, 0, 0, 100, 0, 0}), 4) << "no samples";
}

TEST_F(DeviceFunctionsTests, JudgeAPartialStroke)
{
    enum : int
    {
        Passed = 1,
        TimeOut,
        OutOfTolerance,
        Aborted,
        Hunting,
        AbnormalShutdown,
    };
    // The result is read from two bytes. For the stop input, byte 9 is 2 and byte 10 is 0, so
    // 0x200 is none of the values above.
    const struct
    {
        const char* name;
        DeviceFaults faults;
        int result;
    } cases[] = {
        {"healthy", {}, Passed},
        {"friction", {.stiction = 6, .friction = 3}, OutOfTolerance},
        {"stop at 95 %", {.upperStop = 95}, TimeOut},
        {"slow", {.openingSpeed = 0.1, .closingSpeed = 0.1}, TimeOut},
        {"unstable", {.isUnstable = true}, Hunting},
        {"no air", {.hasAir = false}, AbnormalShutdown},
        {"stopped", {.stopInput = DeviceFaults::StopInput::Discrete}, 0x200},
    };
    std::uint8_t records = Send(144).data.at(0);
    for (const auto& [name, faults, result] : cases) {
        SCOPED_TRACE(name);
        device.GetFaults() = {};
        // A minute without faults lets the valve settle, and 24 resets alarm 16, the failed stroke
        // test, which would otherwise end the next run at once. The new faults follow only then.
        clock.Advance(1min);
        SendForCode(190, {24});
        device.GetFaults() = faults;
        EnterTestMode(2);
        RunStrokeTest();
        LeaveTestMode();

        EXPECT_EQ(Send(144).data.at(0), ++records);
        // Record 1 is the latest test. Record 0 is the baseline, which function 31 writes below
        // and which isn't counted.
        const Bytes record = Send(145, {1}).data;
        EXPECT_EQ(record.at(9) << 8 | record.at(10), result);
        EXPECT_EQ(ReadStatusByte(2) & 0x01, result == Passed ? 0 : 1);
        if (result == Passed) {
            EXPECT_NEAR(record.at(5) << 8 | record.at(6), 50, 1) << "response time";
            EXPECT_NEAR(record.at(7) << 8 | record.at(8), 11, 1) << "dead time";
        }
    }

    device.GetFaults() = {};
    EnterTestMode(31);
    SetPoint(100);
    clock.Advance(5s);
    LeaveTestMode();
    EXPECT_EQ(Send(145, {0}).data.at(10), Aborted) << "the baseline stands apart";
    EXPECT_EQ(Send(144).data.at(0), records);
}

TEST_F(DeviceFunctionsTests, MeasureAStrokeThatEndsWhileTheValveIsHeld)
{
    EnterTestMode(2);
    RunStrokeTest(5s); // the valve follows the ramp with a delay
    LeaveTestMode();
    const Bytes record = Send(145, {1}).data;
    EXPECT_NEAR(record.at(5) << 8 | record.at(6), 50, 2);
    EXPECT_EQ(record.at(10), 1) << "passed";
}

TEST_F(DeviceFunctionsTests, GiveAlarmsWithTheirCauses)
{
    const struct
    {
        const char* name;
        DeviceFaults faults;
        int alarm;
        bool staysUntilReset;
    } cases[] = {
        {"critical memory defect", {.hasCriticalMemoryDefect = true}, 6, true},
        {"memory defect", {.hasMemoryDefect = true}, 7, true},
        {"sensor defect", {.hasSensorDefect = true}, 18, false},
        {"zero drift", {.zeroDrift = -6}, 30, false},
        {"end drift", {.endDrift = 6}, 31, false},
    };
    for (const auto& [name, faults, alarm, staysUntilReset] : cases) {
        SCOPED_TRACE(name);
        // Alarms are numbered through the status bytes, eight to a byte: 18 is bit 2 of byte 2.
        // Command 190 counts eight higher, so 26 resets it.
        const auto isRaised = [&, number = alarm] {
            return (ReadStatusByte(static_cast<std::size_t>(number / 8)) >> number % 8 & 1) != 0;
        };
        const auto reset = [&, number = alarm] { SendForCode(190, {static_cast<std::uint8_t>(number + 8)}); };
        device.GetFaults() = faults;
        EXPECT_TRUE(isRaised());
        // The log has 0x0900 for the raising of an alarm and 0x0800 for its end.
        EXPECT_EQ(FindInLog(0x0900), alarm);
        reset();
        EXPECT_TRUE(isRaised()) << "the cause lasts";
        device.GetFaults() = {};
        EXPECT_EQ(isRaised(), staysUntilReset);
        reset();
        EXPECT_FALSE(isRaised());
        EXPECT_EQ(FindInLog(0x0800), alarm);
    }

    // The enabling flags have consecutive ids, so this one belongs to alarm 18.
    device.GetMemory().SetNumber(vDevAlarmEnab00 + 18, 0);
    device.GetFaults().hasSensorDefect = true;
    EXPECT_EQ(ReadStatusByte(2), 0) << "nobody wants to know";
}

TEST_F(DeviceFunctionsTests, CountWhatTheValveDoes)
{
    const auto read = [&](std::uint8_t counter) {
        const Bytes data = Send(159, {counter}).data;
        return data.at(1) << 24 | data.at(2) << 16 | data.at(3) << 8 | data.at(4);
    };
    for (const std::uint8_t counter : {0, 1, 2, 3, 4, 240})
        SendForCode(180, {counter});
    EnterTestMode(3);
    for (const int percent : {100, 0, 100}) {
        SetPoint(percent);
        clock.Advance(12s);
        Send(0);
    }
    // One count is 0.025 % of travel, so 250 % make 10,000.
    EXPECT_NEAR(read(0) * 0.025, 250, 1) << "travel: 50 %, and the whole twice";
    EXPECT_EQ(read(1), 2) << "turns";
    EXPECT_EQ(read(2), 3) << "starts";
    EXPECT_EQ(read(3), 2) << "full openings";
    EXPECT_EQ(read(4), 1) << "full closings";

    // There are 3,000 ticks an hour, even when no master sends a command for a long time.
    const double before = device.GetMemory().GetNumber(vDevDiagParm20 + 9);
    clock.Advance(1h);
    Send(0);
    EXPECT_NEAR(device.GetMemory().GetNumber(vDevDiagParm20 + 9) - before, 3000, 1);
}

TEST_F(DeviceFunctionsTests, TrimTheInputByTheCurrentThatFlows)
{
    device.GetFaults().inputDrift = 7;
    const struct
    {
        std::uint8_t command;
        Bytes current;
        std::uint8_t index;
        int raw;
    } cases[] = {
        {45, {0x40, 0x80, 0, 0}, 2, 687},
        {46, {0x41, 0xA0, 0, 0}, 3, 3'397},
    };
    // The trim needs a fixed current, so command 40 comes first. A current of 0 releases it and
    // brings the device back into service.
    for (const auto& [command, current, index, raw] : cases) {
        EXPECT_EQ(SendForCode(40, current), Success);
        EXPECT_FALSE(device.IsInService());
        EXPECT_EQ(SendForCode(command, current), Success);
        EXPECT_EQ(SendForCode(40, {0, 0, 0, 0}), Success);
        EXPECT_EQ(Send(129, {index}).data,
                  (Bytes{index, static_cast<std::uint8_t>(raw >> 8), static_cast<std::uint8_t>(raw)}));
        EXPECT_TRUE(device.IsInService());
    }
}

} // namespace
