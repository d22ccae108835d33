#include "device_model/methods/WayBack.h"
#include "device_model/services/IHARTCommunication.h"
#include "device_model/services/IIdentificationService.h"
#include "platform/text/Format.h"
#include "positioner/methods/DeviceStatus.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/PstResults.h"
#include "positioner/methods/ValveTest.h"

#include <cmath>
#include <limits>
#include <optional>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

enum Function : std::uint8_t
{
    NormalTest = 2,
    BaselineTest = 31,
};

/// After each movement, the valve has this many seconds to come to rest. The device drops the samples that were not
/// read before the next set point. If the valve still moved then, its curve would have a jump.
constexpr int settlingTime = 2;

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
    /// Returns how long the target takes from one position to another.
    double GetRampTime(double from, double to) const
    {
        const double rate = to > from ? riseRate : fallRate;
        return rate == 0 ? 0 : std::abs(to - from) / rate;
    }
    double GetDuration() const
    {
        return hold * 3 + GetRampTime(start, end) + GetRampTime(end, start) + settlingTime * 3;
    }
};

Settings ReadSettings(CHARTBuiltInLibrary& library)
{
    if (library.Send(187).responseCode != 0)
        throw CValveTestFailure(TextKey{u"fPstExcu_2"});
    // A device without such a setting sends a value that isn't a number.
    const auto value = [&](std::int32_t index, double highest) {
        const double setting = library.GetDeviceValue(vDevDiagParm4B + index);
        constexpr double smallest = 0.01; // With a lower rate, a ramp would never end.
        const bool isPossible = setting == 0 || (setting >= smallest && setting <= highest);
        return isPossible ? setting : throw CValveTestFailure(TextKey{u"fPstExcu_2"});
    };
    constexpr double highest = 1'000; // Seconds, or percent in a second
    return {value(0, 100), value(1, 100), value(2, highest), value(3, highest), value(4, highest), value(5, highest)};
}

/// Asks the user, who must know how far the valve will move: the way to the start can be longer than the test itself.
void ConfirmMovement(CValveTest& test, const Settings& settings)
{
    CHARTBuiltInLibrary& library = test.GetLibrary();
    const bool isRead = library.GetEnvironment().communication.ReadParameter(vApValue);
    const double position = library.GetDeviceValue(vApValue);
    if (!isRead || !std::isfinite(position))
        throw CValveTestFailure(TextKey{u"fPstExcu_2"});
    test.Confirm(Format(GetLanguageText(TextKey{u"fPstExcu_1"}), std::lround(position), std::lround(settings.start),
                        std::lround(settings.end)));
}

/// The command carries no fractions, and 0 means a step.
double GetRampRate(double rate)
{
    return rate == 0 ? 0 : std::max(1.0, rate);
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
    StrokeRun(CValveTest& test, const Settings& settings) : m_test(test), m_settings(settings) {}

    void Hold(double position, double duration)
    {
        Begin(position, duration);
        Record(true);
    }

    /// Returns when the target and the valve have arrived. After the time limit, it no longer waits for the valve, and
    /// the test fails if the target has stopped on its way.
    void Move(double position)
    {
        const double rampTime = m_settings.GetRampTime(m_target * 0.1, position) + settlingTime;
        m_endOfRamp = m_end + static_cast<int>(rampTime * 10);
        Begin(position, std::max(m_settings.rampLimit, rampTime));
        Record(false);
    }

    int GetSampleCount() const { return m_end; }

private:
    void Begin(double position, double duration)
    {
        m_end += static_cast<int>(duration * 10);
        m_target = static_cast<int>(std::lround(position * 10));
        m_shortestWay = std::numeric_limits<int>::max();
        m_test.SetPoint(m_target);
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
                if (!isEndKnown)
                    WaitForTarget(sample);
                if (!isEndKnown && HasArrived(sample)) {
                    isEndKnown = true;
                    m_end = m_sampleCount + settlingTime * 10;
                } else if (!isEndKnown && m_sampleCount >= m_end) {
                    throw CValveTestFailure(TextKey{u"fPstExcu_6"});
                }
                ++m_sampleCount;
            }
            ThrowIfDeviceFailed(m_test, TextKey{u"fPstExcu_8"});
        }
    }

    /// The device may take the rates as tenths of a percent, as in a trace, and ramp more slowly than its settings say.
    /// A target that only wavers doesn't count as on its way.
    void WaitForTarget(const CValveTest::Sample& sample)
    {
        const int way = std::abs(sample.target - m_target);
        if (way >= m_shortestWay)
            return;
        m_shortestWay = way;
        m_endOfRamp = std::max(m_endOfRamp, m_sampleCount + settlingTime * 10);
        m_end = std::max(m_end, m_endOfRamp);
    }

    bool HasArrived(const CValveTest::Sample& sample) const
    {
        constexpr int rounding = 1;
        constexpr int onePercent = 10; // Some devices never report the exact target.
        constexpr int closeEnough = 20;
        return std::abs(sample.target - m_target) <= (m_sampleCount < m_endOfRamp ? rounding : onePercent) &&
               (std::abs(sample.target - sample.position) <= closeEnough || m_sampleCount >= m_end);
    }

    CValveTest& m_test;
    const Settings& m_settings;
    /// The target is in tenths of a percent, like the samples.
    int m_target = 0;
    /// How close the target has come.
    int m_shortestWay = 0;
    int m_sampleCount = 0;
    // These are the numbers of samples at which the target and the whole movement must have ended.
    int m_endOfRamp = 0;
    int m_end = 0;
};

void MoveValve(CValveTest& test, const Settings& settings)
{
    // Acknowledge the status last, as the user already knows what it reports about the test.
    const CWayBack acknowledgeStatus([&] {
        if (!test.IsDeviceStuck())
            test.GetLibrary().Send(48, 1);
    });
    CTestModeScope testMode(test);
    testMode.Enter();
    ThrowIfDeviceFailed(test, TextKey{u"fPstExcu_4"});
    constexpr std::size_t unlimited = 60'000;
    test.WriteSettings(unlimited);
    for (int i = 0; i < 4; ++i)
        ThrowIfDeviceFailed(test, TextKey{u"fPstExcu_5"});
    test.Wait(1s);

    StrokeRun run(test, settings);
    run.Hold(settings.start, settings.hold + settlingTime);
    run.Move(settings.end);
    run.Hold(settings.end, settings.hold);
    run.Move(settings.start);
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

/// Reads the device's record of the latest test, and returns its time, or 0 when there is none yet. Returns nothing
/// when the device doesn't tell.
std::optional<double> ReadRecord(CHARTBuiltInLibrary& library, Function function)
{
    library.ValueAssign(lvPstLogDataIdx, function == BaselineTest ? 0 : 1);
    const std::uint8_t responseCode = library.Send(145).responseCode;
    if (responseCode == ResponseCodes::invalidSelection.code)
        return 0;
    if (responseCode != 0)
        return std::nullopt;
    return library.GetDeviceValue(lvcPstTimeTicks);
}

/// Returns whether the device has a record of this test. If it has lost its power meanwhile, it still has the former
/// one.
bool ReadNewRecord(CHARTBuiltInLibrary& library, Function function, std::optional<double> formerTime)
{
    const auto clearedMasks = library.ClearStatusMasks();
    // The valve has moved, so a single lost answer must not cost the result. The record may also be late.
    for (int tries = 0; tries < 3; ++tries) {
        if (tries > 0)
            library.Sleep(1s);
        try {
            const std::optional<double> time = ReadRecord(library, function);
            if (time.value_or(0) != 0 && time != formerTime)
                return true;
        } catch (const CBuiltInAbortException&) {
            // The next answer may arrive.
        }
    }
    return false;
}

/// Shows the result, and returns whether there is one.
bool ShowNewResult(CHARTBuiltInLibrary& library, Function function, std::optional<double> formerTime)
{
    if (!ReadNewRecord(library, function, formerTime))
        return false;
    const auto code = static_cast<std::uint16_t>(library.GetDeviceValue(lvcPstResultCode));
    ShowResult(library, {.ticks = library.GetDeviceValue(lvcPstTimeTicks),
                         .responseTime = library.GetDeviceValue(lvcPstResponseTime) * 0.1,
                         .deadTime = library.GetDeviceValue(lvcPstDeadTime) * 0.1,
                         .code = code,
                         .text = GetPstResultText(code)});
    return true;
}

/// Returns whether the way back got no answer. A device that has only refused it still tells its result.
bool HasStoppedAnswering(CValveTest& test)
{
    return test.IsDeviceStuck() && test.GetLibrary().GetEnvironment().identification.IsDeviceLost();
}

template <Function Kind>
void RunStrokeTest(CHARTBuiltInLibrary& library, ITestResposneCallback& window)
{
    CValveTest test(library, &window, TextKey{u"fPstExcu_4"});
    test.Run([&] {
        const Settings settings = ReadSettings(library);
        constexpr double shortestStroke = 5;
        if (settings.GetStroke() < shortestStroke)
            throw CValveTestFailure(TextKey{u"fPstExcu_3"});
        ConfirmMovement(test, settings);
        // Nobody must take the old result for the new one. The window reads it again when it gets the axes.
        ForgetResults(library);
        if (test.IsDeviceBusy(u"The device is busy"))
            return;

        constexpr std::uint8_t failedTestAlarm = 24;
        ResetFormerFailure(library, failedTestAlarm);
        test.Wait(1s);
        test.SetPositionAxis(std::min(settings.start, settings.end) - 10, std::max(settings.start, settings.end) + 10);
        test.ShowPositionAxis();
        test.ShowMessage(Format(u"INFO - This test takes at least %5.f sec", settings.GetDuration()));
        test.SetUp(Kind, GetRampRate(settings.riseRate), GetRampRate(settings.fallRate));
        const double samples = std::floor(settings.GetDuration() * 10);
        test.SetTimeAxis(samples / 10, samples);

        const std::optional<double> formerTime = ReadRecord(library, Kind);
        bool isFinished = false;
        bool hasResult = false;
        {
            // A test that has failed has a result, too.
            const CWayBack showResult([&] {
                if (isFinished || (formerTime && test.HasMovedValve() && !HasStoppedAnswering(test)))
                    hasResult = ShowNewResult(library, Kind, formerTime);
            });
            MoveValve(test, settings);
            isFinished = true;
            test.Wait(2s);
        }
        if (!hasResult)
            throw CValveTestFailure(TextKey{u"fPstExcu_10"});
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
