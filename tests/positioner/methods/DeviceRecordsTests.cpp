/*
 * Tests the positioner's histogram, log and partial stroke test methods against a simulated
 * device. A test sets the device's memory, faults or refused commands, runs a method by name
 * through the fixture, and then checks the values produced and often the command numbers sent.
 * Histograms arrive through a callback, while logs are taken from XML inside the instance's note
 * events. Commands and events pile up until taken, so they are emptied before the step being
 * checked.
 */
#include "device_model/DataMethods.h"
#include "device_model/IHistogramDataCallback.h"
#include "positioner/ParameterIds.h"
#include "positioner/methods/LogTexts.h"
#include "runtime/BaseException.h"
#include "tests/support/MethodFixture.h"

#include <gmock/gmock.h>

namespace {

using namespace ParameterIds;
using namespace testing;

class Points final : public IHistogramDataCallback
{
public:
    // Copies both spans, since a span owns nothing and the points are inspected after the reader
    // has returned. A second call replaces the earlier values instead of appending.
    void AddValues(std::span<const float> xValues, std::span<const float> yValues) override
    {
        x.assign(xValues.begin(), xValues.end());
        y.assign(yValues.begin(), yValues.end());
    }
    std::vector<float> x;
    std::vector<float> y;
};

class DeviceRecordsTests : public MethodFixture
{
protected:
    Points ReadHistogram(std::u16string_view name)
    {
        Points points;
        Use<IHistogramReader>(name, [&](auto& reader) { reader.ReadHistogram(points, GetOnlineValues()); });
        return points;
    }

    /// The rows of each list.
    std::vector<std::vector<std::string>> ReadLog(std::u16string_view name)
    {
        // Drops events left by earlier steps, so that every note parsed below comes from this
        // reading.
        instance.TakeEvents();
        Use<IGridDataReader>(name, [&](auto& reader) { reader.ReadGridData(instance, GetOnlineValues()); });
        std::vector<std::vector<std::string>> lists;
        for (const std::string& note : instance.TakeEvents("note 1000000 ")) {
            // The XML starts at the first '<'. A note without one makes substr throw
            // std::out_of_range, which fails the test.
            const Xml::Document view = Xml::Parse(FromUtf8(note.substr(note.find('<')))).document;
            // Element names are matched literally, GirdRows included; a different spelling here
            // would select no lists.
            for (const Xml::Node& list : view.SelectNodes(u"/GridView/GridControl/GirdRows")) {
                // Added before its rows are read, so a list without rows still counts in the size
                // checks.
                lists.emplace_back();
                for (const Xml::Node& row : list.SelectNodes(u"row"))
                    lists.back().push_back(ToUtf8(row.GetAttribute(u"value")));
            }
        }
        return lists;
    }

private:
    // Finds the method by name, then runs the work on it by id. The name must be known to the
    // model, as the result is dereferenced at once. Casting to a reference throws std::bad_cast if
    // the method lacks the requested interface.
    template <typename Kind, typename Work>
    void Use(std::u16string_view name, const Work& work)
    {
        const std::int32_t id = model.GetOperations().GetMethodByName(name)->GetId();
        model.GetOperations().UseMethod(id, [&](IMethod& method) { work(dynamic_cast<Kind&>(method)); });
    }
};

} // namespace

TEST_F(DeviceRecordsTests, HistogramsShowTheShareOfEachBand)
{
    // Multiplying such a count by 100 for a percentage exceeds 32 bits: 100 * 100,000,000 is
    // 10,000,000,000.
    constexpr int many = 100'000'000; // The device goes on counting.
    const struct
    {
        const char16_t* method;
        std::int32_t firstCounter;
        std::size_t bandCount;
        std::vector<float> firstLimits;
        float lastLimit;
        std::vector<std::int32_t> commands;
    } cases[] = {
        {u"fTvlHistogram", vDevDiagParm20, 10, {0, 10, 10.01F, 20}, 100, {150, 150, 150}},
        {u"fTempHistogram", vDevDiagParm2A, 13, {-40, -30, -29.99F, -20}, 90, {150, 150, 150, 150}},
    };
    for (const auto& [method, firstCounter, bandCount, firstLimits, lastLimit, commands] : cases) {
        SCOPED_TRACE(ToUtf8(method));
        // Each band yields two points of equal height, one at each of its limits, so band b owns
        // entries 2b and 2b + 1. Bands not set below are expected to be 0.
        std::vector<Matcher<float>> shares(2 * bandCount, FloatNear(0, 0.01F));
        // The weights 1, 1 and 2 add up to 4, so the first two bands show 25 percent each and the
        // last shows 50.
        for (const auto& [band, share] : {std::pair(std::size_t{0}, 1), {1, 1}, {bandCount - 1, 2}}) {
            positioner.GetMemory().SetNumber(firstCounter + static_cast<std::int32_t>(band), share * many);
            shares[2 * band] = shares[2 * band + 1] = FloatNear(25.0F * static_cast<float>(share), 0.01F);
        }
        // Clears the bands in between, as any count left in memory would enlarge the total and
        // lower the expected shares.
        for (std::size_t band = 2; band < bandCount - 1; ++band)
            positioner.GetMemory().SetNumber(firstCounter + static_cast<std::int32_t>(band), 0);
        line.TakeCommands();

        const Points points = ReadHistogram(method);
        // Ten counters take three requests and thirteen take four, which is what batches of four
        // give.
        EXPECT_EQ(line.TakeCommands(), commands);
        EXPECT_THAT(points.y, ElementsAreArray(shares));
        EXPECT_EQ(std::vector(points.x.begin(), points.x.begin() + 4), firstLimits);
        EXPECT_EQ(points.x.back(), lastLimit);
    }
    // Reading a histogram also fills the online values, which still hold both results after the
    // loop.
    EXPECT_NEAR(GetOnlineValue(lvTvlHistogramPercent00).GetFloat(), 25, 0.01);
    // Whole-number division: 100,000,000 / 3000 gives 33,333.
    EXPECT_EQ(GetOnlineValue(lvTempHistogramTime00).GetUInt32(), many / 3000U);
}

TEST_F(DeviceRecordsTests, LogsShowWhatTheDeviceRemembers)
{
    const auto tests = ReadLog(u"fPstEventLog");
    ASSERT_THAT(tests, ElementsAre(SizeIs(1), SizeIs(10)));
    EXPECT_EQ(tests[0][0], "0,12d 0h 0s,6.2,0.4,##fPstEventLog_3");
    EXPECT_EQ(tests[1][0], "1,358d 0h 0s,6.6,0.5,##fPstEventLog_3");
    // The second list keeps its ten rows even when fewer tests are stored; an unused row reads as
    // blank with zero values.
    EXPECT_EQ(tests[1][3], "0,0s,0.0,0.0,blank");

    const auto events = ReadLog(u"fReadLogDataRecord");
    ASSERT_THAT(events, ElementsAre(SizeIs(20)));
    // Times have no minutes and omit leading zero units: 1h 142s is 3,742 seconds, while whole
    // days still show 0h 0s.
    EXPECT_EQ(events[0][1], "1h 142s,Function [Auto Calibration] completed.");
    EXPECT_EQ(events[0][2], "144d 0h 0s,Event [Temperature exceeds the low limit] occurred.");
    EXPECT_EQ(events[0][3], "144d 6h 0s,Event [Temperature exceeds the low limit] removed.");
    EXPECT_EQ(events[0][19], "0s,##fReadLogDataRecord_2");
}

/// The logs say what is wrong.
TEST_F(DeviceRecordsTests, LogsAreReadFromADeviceWithAMalfunction)
{
    positioner.GetFaults().hasMalfunction = true;
    EXPECT_THAT(ReadLog(u"fPstEventLog"), SizeIs(2));
    EXPECT_THAT(ReadLog(u"fReadLogDataRecord"), SizeIs(1));
}

TEST_F(DeviceRecordsTests, LogTextsNameWhatIsKnown)
{
    // An unknown code normally keeps the sentence around the word Undefined, but the last case
    // gives the bare word.
    const std::pair<std::u16string, std::u16string_view> cases[] = {
        {GetAlarmLogText(0x0900, 16), u"Event [PST Fail] occurred."},
        {GetAlarmLogText(0x0800, 25), u"Event [Undefined] removed."},
        {GetEventLogText(0x1200, 0x1F02), u"Function [Diagnosis : PST Base Line] failed."},
        {GetEventLogText(0x1100, 0x0400), u"Function [Undefined] started."},
        {GetEventLogText(0x1200, 0x0204), u"Undefined."},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

/// Old values would look like new ones.
TEST_F(DeviceRecordsTests, OldValuesAreNotShownWhenTheDeviceRefuses)
{
    constexpr std::uint8_t accessRestricted = 11;
    for (const auto& [method, command] : {std::pair(u"fPstEventLog", 145), {u"fReadLogDataRecord", 168}}) {
        // A successful reading first, so that there are old values which the refused one could
        // show.
        ReadLog(method);
        positioner.RefuseCommand(command, accessRestricted);
        EXPECT_THROW(ReadLog(method), CBaseException) << command;
        // ReadLog emptied the events before it threw, so a note found here could only come from
        // the refused reading.
        EXPECT_THAT(instance.TakeEvents("note 1000000"), IsEmpty()) << command;
    }
    positioner.RefuseCommand(150, accessRestricted);
    EXPECT_THROW(ReadHistogram(u"fTvlHistogram"), CBaseException);
}

TEST_F(DeviceRecordsTests, PagesShowThePartialStrokeTests)
{
    line.TakeCommands();
    Run(u"fReadPstResult");
    EXPECT_THAT(line.TakeCommands(), Contains(145));
    // The 6.6 here and the 358d below match the first row of the second list in fPstEventLog.
    EXPECT_NEAR(GetOnlineValue(lvLastPstResponseTime).GetFloat(), 6.6, 0.01);
    EXPECT_EQ(GetOnlineValues().GetPrimitiveParameter(vPstResultCodeMsg).GetEngineeringValue(), u"1(Passed)");

    Run(u"fReadPstInfo");
    EXPECT_EQ(GetOnlineValues().GetPrimitiveParameter(PARAMETER_vDevDiagParm45_DayHourFormat).GetEngineeringValue(),
              u"358d 0h 0s");
    line.TakeCommands();
    Run(u"fReadPstParm");
    // Compares the whole sequence, so any command besides the eight expected ones fails the test.
    EXPECT_EQ(line.TakeCommands(), std::vector<std::int32_t>(8, 142));
    // One for each of the three runs above.
    EXPECT_EQ(user.endedRuns, 3);
    EXPECT_THAT(user.pages, IsSupersetOf({"##fReadPstResult_1...", "##fReadPstInfo_1...", "##fReadPstParm_1..."}));
    EXPECT_THAT(instance.TakeEvents(), IsEmpty());
    // A method without a description begins with the note alone. What was said before a page isn't repeated after it.
    EXPECT_THAT(user.pages, IsSupersetOf({"##METHOD_START_SCREEN_NOTE", "Delay for 1 s..."}));
}
