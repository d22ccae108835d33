#include "platform/text/Format.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/PstResults.h"
#include "positioner/methods/ValveTest.h"

#include <cmath>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

enum Function : std::uint8_t
{
    NormalTest = 2,
    BaselineTest = 31,
};

/// Holds the device's settings for the test. Positions are in percent, and times in seconds.
struct Settings
{
    double start;
    double end;
    double hold;
    double rampLimit;
    double riseRate;
    double fallRate;

    double GetStroke() const { return std::abs(end - start); }
    double GetDuration() const
    {
        const auto rampTime = [this](double rate) { return rate == 0 ? 0 : GetStroke() / rate; };
        return hold * 3 + rampTime(riseRate) + rampTime(fallRate);
    }
};

Settings ReadSettings(CValveTest& test)
{
    constexpr std::uint8_t failedTestAlarm = 24;
    CHARTBuiltInLibrary& library = test.GetLibrary();
    library.ValueAssign(lvDiagResetAlarmBit, failedTestAlarm);
    library.Send(190);
    test.Wait(1s);
    if (library.Send(187).responseCode != 0)
        throw CValveTestFailure(TextKey{u"fPstExcu_2"});
    // A device without such a setting sends a value that isn't a number.
    const auto value = [&](std::int32_t index, double highest) {
        const double setting = library.GetDeviceValue(vDevDiagParm4B + index);
        const bool isPossible = setting >= 0 && setting <= highest;
        return isPossible ? setting : throw CValveTestFailure(TextKey{u"fPstExcu_2"});
    };
    constexpr double highest = 1'000; // Seconds, or percent in a second
    return {value(0, 100), value(1, 100), value(2, highest), value(3, highest), value(4, highest), value(5, highest)};
}

void ThrowIfDeviceFailed(CValveTest& test, TextKey reason)
{
    if (test.HasDeviceFailed())
        throw CValveTestFailure(reason);
}

/// Moves the valve to the end point and back, and holds it at each point. It measures time by the device's samples,
/// ten a second.
class StrokeRun
{
public:
    explicit StrokeRun(CValveTest& test) : m_test(test) {}

    void Hold(double position, double duration)
    {
        Begin(position, duration);
        Record(true);
    }

    /// Returns when the target and the valve have arrived. After the time limit, it waits only for the target.
    void Move(double position, double timeLimit)
    {
        Begin(position, timeLimit);
        m_target = static_cast<int>(position);
        Record(false);
    }

    int GetSampleCount() const { return m_end; }

private:
    void Begin(double position, double duration)
    {
        m_end += static_cast<int>(duration * 10);
        m_test.SetPoint(static_cast<int>(position * 10));
        m_test.Wait(1s);
        ThrowIfDeviceFailed(m_test, TextKey{u"fPstExcu_8"});
    }

    void Record(bool isEndKnown)
    {
        const auto isOver = [&] { return isEndKnown && m_sampleCount >= m_end; };
        while (!isOver()) {
            for (const CValveTest::Sample& sample : m_test.ReadSamples()) {
                if (isOver())
                    break;
                m_test.Draw(sample);
                if (!isEndKnown && HasArrived(sample)) {
                    isEndKnown = true;
                    m_end = m_sampleCount;
                }
                ++m_sampleCount;
            }
            ThrowIfDeviceFailed(m_test, TextKey{u"fPstExcu_8"});
        }
    }

    bool HasArrived(const CValveTest::Sample& sample) const
    {
        constexpr int closeEnough = 20;
        return sample.target / 10 == m_target &&
               (std::abs(sample.target - sample.position) <= closeEnough || m_sampleCount >= m_end);
    }

    CValveTest& m_test;
    int m_target = 0;
    int m_sampleCount = 0;
    int m_end = 0;
};

void MoveValve(CValveTest& test, const Settings& settings)
{
    // Acknowledge the status last, as the user already knows what it reports about the test.
    const CWayBack acknowledgeStatus([&] {
        if (!test.IsDeviceStuck())
            test.GetLibrary().Send(48, 1);
    });
    CTestModeScope testMode(test, CTestModeScope::EndOrder::UnlockFirst);
    testMode.Enter();
    ThrowIfDeviceFailed(test, TextKey{u"fPstExcu_4"});
    constexpr std::size_t unlimited = 60'000;
    test.WriteSettings(unlimited);
    for (int i = 0; i < 4; ++i)
        ThrowIfDeviceFailed(test, TextKey{u"fPstExcu_5"});
    test.Wait(1s);

    StrokeRun run(test);
    run.Hold(settings.start, settings.hold);
    run.Move(settings.end, settings.rampLimit);
    run.Hold(settings.end, settings.hold);
    run.Move(settings.start, settings.rampLimit);
    run.Hold(settings.start, settings.hold);

    const int samples = run.GetSampleCount();
    test.WriteSettings(static_cast<std::size_t>(samples));
    test.SetTimeAxis(samples * 0.1, samples);
    ThrowIfDeviceFailed(test, TextKey{u"fPstExcu_9"});
}

struct Result
{
    double ticks = 0;
    double responseTime = 0;
    double deadTime = 0;
    std::uint16_t code = 0;
    std::u16string_view text = {};
};

void ShowResult(CHARTBuiltInLibrary& library, const Result& result)
{
    library.StoreResult(lvViewPstTicks, result.ticks);
    library.StoreResult(lvViewPstResponseTime, result.responseTime);
    library.StoreResult(lvViewPstDeadTime, result.deadTime);
    library.StoreResult(lvViewPstResultCode, result.code);
    library.StoreResult(vPstResultCodeMsg, result.text);
}

void ForgetResults(CHARTBuiltInLibrary& library)
{
    for (const std::int32_t id :
         {lvViewPstTicks, lvViewPstResponseTime, lvViewPstDeadTime, lvViewPstResultCode, vPstResultCodeMsg})
        library.ForgetResult(id);
}

/// The device keeps the baseline in its first record, and the latest test in the second.
void ReadResult(CHARTBuiltInLibrary& library, Function function)
{
    library.ValueAssign(lvPstLogDataIdx, function == BaselineTest ? 0 : 1);
    if (library.Send(145).responseCode != 0)
        return;
    const auto code = static_cast<std::uint16_t>(library.GetDeviceValue(lvcPstResultCode));
    ShowResult(library, {.ticks = library.GetDeviceValue(lvcPstTimeTicks),
                         .responseTime = library.GetDeviceValue(lvcPstResponseTime) * 0.1,
                         .deadTime = library.GetDeviceValue(lvcPstDeadTime) * 0.1,
                         .code = code,
                         .text = GetPstResultText(code)});
}

template <Function Kind>
void RunStrokeTest(CHARTBuiltInLibrary& library, ITestResposneCallback& window)
{
    CValveTest test(library, &window, TextKey{u"fPstExcu_4"});
    test.Run([&] {
        test.Confirm(TextKey{u"fPstExcu_1"});
        // Nobody must take the old result for the new one. The window reads it again when it gets the axes.
        ForgetResults(library);
        if (test.IsDeviceBusy(u"The device is busy"))
            return;

        const Settings settings = ReadSettings(test);
        test.SetPositionAxis(std::min(settings.start, settings.end) - 10, std::max(settings.start, settings.end) + 10);
        test.ShowPositionAxis();
        test.ShowMessage(Format(u"INFO - This test takes about %5.f sec", settings.GetDuration()));
        constexpr double shortestStroke = 5;
        if (settings.GetStroke() < shortestStroke)
            throw CValveTestFailure(TextKey{u"fPstExcu_3"});

        test.SetUp(Kind, settings.riseRate, settings.fallRate);
        const double samples = std::floor(settings.GetDuration() * 10);
        test.SetTimeAxis(samples / 10, samples);

        try {
            MoveValve(test, settings);
        } catch (const CValveTestFailure&) {
            if (test.HasMovedValve() && !test.IsDeviceStuck())
                ReadResult(library, Kind);
            throw;
        }
        test.Wait(2s);
        ReadResult(library, Kind);
    });
}

/// Selects the test for the window that draws it, as the method itself has no window to draw in.
void ChooseStrokeTest(CHARTBuiltInLibrary& library)
{
    constexpr int partialStroke = 4;
    library.ValueAssign(vBackUpTestIndex, partialStroke);
}

constexpr MethodDefinition rows[] = {
    Method(u"fPstBaseLine", ChooseStrokeTest, {.test = RunStrokeTest<BaselineTest>}),
    Method(u"fPstNormalTest", ChooseStrokeTest, {.test = RunStrokeTest<NormalTest>}),
};

} // namespace

constinit const MethodTable partialStrokeMethods = rows;
