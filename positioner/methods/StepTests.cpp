#include "platform/text/Format.h"
#include "positioner/methods/MethodRows.h"
#include "positioner/methods/StepSequences.h"
#include "positioner/methods/ValveTest.h"

using namespace std::chrono_literals;
using namespace ParameterIds;

namespace {

/// Describes a test together with the start position that the user has chosen.
struct Variant
{
    StepTest test;
    /// The start position is in tenths of a percent.
    std::int32_t start = 0;
    /// The chart's position axis has these limits, in percent.
    double lowerLimit = -10;
    double upperLimit = 110;
};

/// The position in this list gives the number that the device has for the variant.
constexpr Variant variants[] = {
    {StepTest::FullStroke},
    {StepTest::NormalSteps},
    {StepTest::LargeSteps},
    {StepTest::LargeSteps, 100},
    {StepTest::SmallSteps, 250, 10, 40},
    {StepTest::SmallSteps, 500, 35, 65},
    {StepTest::SmallSteps, 750, 60, 90},
};

std::size_t FindVariant(StepTest test, CHARTBuiltInLibrary& library)
{
    const auto find = [&](std::int32_t choice, std::size_t first, std::size_t count, TextKey failure) {
        const auto chosen = static_cast<std::size_t>(library.GetValue(choice));
        return chosen < count ? first + chosen : throw CValveTestFailure(failure);
    };
    switch (test) {
    case StepTest::LargeSteps:
        return find(lvLargeStepStartPoint, 2, 2, TextKey{u"fStepTest_2"});
    case StepTest::SmallSteps:
        return find(lvSmallStepStartPoint, 4, 3, TextKey{u"fStepTest_3"});
    default:
        return static_cast<std::size_t>(test);
    }
}

void MoveValve(CValveTest& test, const Variant& variant, std::size_t samples)
{
    CTestModeScope testMode(test);
    testMode.Enter();
    test.WriteSettings(samples);
    test.GetLibrary().Send(48, 1);
    test.SetPoint(variant.start, samples);
    test.Wait(3s);

    for (const std::int32_t setPoint : GetSetPoints(variant.test, variant.start)) {
        test.SetPoint(setPoint);
        test.DrawSamples(samples);
    }
}

template <StepTest Kind>
void RunStepTest(CHARTBuiltInLibrary& library, ITestResposneCallback& window)
{
    CValveTest test(library, &window, TextKey{u"fStepTest_13"});
    test.Run([&] {
        test.SetPositionAxis(variants[0].lowerLimit, variants[0].upperLimit);
        test.Confirm(GetLanguageText(TextKey{u"fStepTest_1"}));
        if (test.IsDeviceBusy(u"The device is busy."))
            return;

        const std::size_t index = FindVariant(Kind, library);
        const Variant& variant = variants[index];
        test.SetPositionAxis(variant.lowerLimit, variant.upperLimit);
        test.ShowPositionAxis();

        test.SetUp(static_cast<std::uint8_t>(index * 4 + 3));
        constexpr double longestHoldTime = 6'500; // The device counts its samples with 16 bits.
        const auto samples = static_cast<std::size_t>(test.GetSetting(lvTestModeHoldTime, 1, longestHoldTime) * 10);
        const std::size_t allSamples = samples * GetSetPoints(Kind, variant.start).size();
        test.SetTimeAxis(static_cast<double>(allSamples) * 0.1, static_cast<double>(allSamples));
        test.ShowMessage(
            Format(u"INFO - This test takes at least %5.0f sec", static_cast<double>(allSamples / 10 + 3)));

        MoveValve(test, variant, samples);
        library.ValueAssign(vBackUpTestIndex, static_cast<double>(Kind));
    });
}

constexpr MethodDefinition rows[] = {
    Method(u"fFullStrokeTime", nullptr, {.test = RunStepTest<StepTest::FullStroke>}),
    Method(u"fNormalStep", nullptr, {.test = RunStepTest<StepTest::NormalSteps>}),
    Method(u"fLargeStep", nullptr, {.test = RunStepTest<StepTest::LargeSteps>}),
    Method(u"fSmallStep", nullptr, {.test = RunStepTest<StepTest::SmallSteps>}),
};

} // namespace

constinit const MethodTable stepTestMethods = rows;
