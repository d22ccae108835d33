#include "platform/text/Format.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/ValveTest.h"

#include <cmath>

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// The user can choose between these speeds. Each is the time for the whole travel, in seconds.
constexpr int sweepTimes[] = {10, 25, 50, 100, 200, 250, 500};

constexpr std::uint8_t traceFunction = 35;

constexpr double holdTime = 20;
constexpr double samplesPerSecond = 10;

struct Trace
{
    /// Positions are in percent.
    double start;
    double end;
    int sweepTime;

    double GetRampTime() const { return sweepTime * std::abs(std::trunc(end - start)) / 100 + 0.5; }
    double GetDuration() const { return holdTime * 3 + GetRampTime() * 2; }
    /// Returns the rate in tenths of a percent per second.
    double GetRate() const { return 1000.0 / sweepTime; }
};

void MoveValve(CValveTest& test, const Trace& trace)
{
    constexpr auto holdSamples = static_cast<std::size_t>(holdTime * samplesPerSecond);
    const auto rampSamples = static_cast<std::size_t>(trace.GetRampTime() * samplesPerSecond);
    const int start = static_cast<int>(trace.start * 10);
    const int end = static_cast<int>(trace.end * 10);

    CTestModeScope testMode(test);
    testMode.Enter();
    test.WriteSettings(holdSamples);
    test.GetLibrary().Send(48, 1);

    // The valve goes to its start in one step, and follows ramps from there.
    test.SetPoint(start, holdSamples);
    test.SetUp(traceFunction, trace.GetRate(), trace.GetRate());
    test.WriteSettings(holdSamples);
    test.Wait(3s);

    const struct
    {
        int setPoint;
        std::size_t samples;
    } phases[] = {
        {start, holdSamples}, {end, rampSamples}, {end, holdSamples}, {start, rampSamples}, {start, holdSamples}};
    for (const auto& [setPoint, samples] : phases) {
        test.WriteSettings(samples);
        test.SetPoint(setPoint);
        test.DrawSamples(samples);
    }
}

void RunTrace(CHARTBuiltInLibrary& library, ITestResposneCallback* window)
{
    CValveTest test(library, window, TextKey{u"fValveTraceTest_3"});
    test.Run([&] {
        test.Confirm(GetLanguageText(TextKey{u"fValveTraceTest_1"}));
        if (test.IsDeviceBusy(u"The device is busy"))
            return;

        const double start = test.GetSetting(lvTestModeStartPoint, 0, 100);
        const double end = test.GetSetting(lvTestModeEndPoint, 0, 100);
        test.SetPositionAxis(start - 10, end + 10);
        const auto choice = static_cast<std::size_t>(library.GetValue(lvTraceScanTime));
        if (choice >= std::size(sweepTimes))
            throw CValveTestFailure(TextKey{u"fValveTraceTest_2"});
        test.ShowPositionAxis();

        const Trace trace = {start, end, sweepTimes[choice]};
        const double samples = std::trunc(trace.GetDuration() * samplesPerSecond);
        test.SetUp(traceFunction);
        test.SetTimeAxis(trace.GetDuration(), samples);
        test.ShowMessage(Format(u"INFO - This test takes at least %5.0f sec.", samples / 10 + 3));
        MoveValve(test, trace);
    });
}

constexpr MethodDefinition rows[] = {
    Method(u"fValveTraceTest", [](CHARTBuiltInLibrary& library) { RunTrace(library, nullptr); },
           {.test = [](CHARTBuiltInLibrary& library, ITestResposneCallback& window) { RunTrace(library, &window); }}),
};

} // namespace

constinit const MethodTable valveTraceMethods = rows;
