#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodPage.h"
#include "tests/device_model/methods/MethodBodyFixture.h"

#include <limits>

using namespace std::chrono_literals;
using testing::ElementsAre;
using namespace SmallDevice;

using BuiltInLibraryTests = MethodBodyFixture;

TEST_F(BuiltInLibraryTests, BringsTheUsersAnswers)
{
    user.answers["Which?"] = {"1"};
    user.answers["How much?"] = {"42", "much", "300"};
    Run([&](CHARTBuiltInLibrary& library) {
        EXPECT_EQ(library.SelectFromList(u"\nWhich?", u";This;;That;"), 1U);
        for (const bool isAccepted : {true, false, false}) {
            EXPECT_EQ(library.GetDevVarValue(u"How much?", First), isAccepted);
            EXPECT_EQ(library.GetDeviceValue(First), 42);
            EXPECT_FALSE(library.GetDataSet().HasEditChanges()) << "The user's next write would contain it.";
        }
    });
    EXPECT_EQ(user.endedRuns, 1);
}

TEST_F(BuiltInLibraryTests, WaitsOnAfterAnAnswerThatIsNone)
{
    user.operations = nullptr;
    Run([&](CHARTBuiltInLibrary& library) {
        EXPECT_THROW(library.HandleResponse(u"<Resp"), CBaseException);
        library.HandleResponse(u"<Response clicked='cancel'/>"); // There is no page that it could answer.
        library.Delay(1s, u"");
    });
    EXPECT_TRUE(instance.TakeEvents("error").empty());
    EXPECT_EQ(user.endedRuns, 1);
}

TEST_F(BuiltInLibraryTests, DelaysUntilTheUserCancels)
{
    const auto measure = [&](const Body& body) {
        const auto start = passingClock.Now();
        Run(body);
        return passingClock.Now() - start;
    };
    EXPECT_EQ(measure([](CHARTBuiltInLibrary& library) { library.Delay(3s, u"Wait"); }), 3s);
    EXPECT_EQ(measure([](CHARTBuiltInLibrary& library) { library.Delay(0s, u"Wait"); }), 0s);
    user.answers["Wait"] = {"", "cancel"};
    EXPECT_EQ(measure([](CHARTBuiltInLibrary& library) { library.Delay(9s, u"Wait"); }), 2s);
}

TEST_F(BuiltInLibraryTests, PutsValuesIntoMessages)
{
    struct Message
    {
        std::u16string_view text;
        std::string expected;
    };
    const Message messages[] = {
        {u"%{0} of %5d{1}, 100 %", "1 of 2, 100 %"},
        {u"50 %%{0}", "50 %1"},
        {u"{0} %", "{0} %"},
        {u"%{2}", ""},
        {u"%{nobody}", ""},
        {u"%{}", ""},
    };
    SetValue(First, 1);
    SetValue(Second, 2);
    const std::int32_t ids[] = {First, Second};
    for (const auto& [text, expected] : messages) {
        user.pages = {};
        Run([&, text = text](CHARTBuiltInLibrary& library) { library.Acknowledge({text, ids}); });
        EXPECT_EQ(user.pages, expected.empty() ? std::vector<std::string>() : std::vector{expected});
    }
}

TEST_F(BuiltInLibraryTests, PutsLocalVariablesOfThisRunIntoMessages)
{
    static constexpr ParameterDefinition count = {0, u"count", Int16};
    for (const bool isCreated : {true, false}) {
        Run([&](CHARTBuiltInLibrary& library) {
            if (isCreated)
                CParameterFactory(library.GetLocalVariables()).CreateParameter(count).GetValueWrapper().SetNumber(-3);
            library.Acknowledge(u"%{count} left");
        });
    }
    EXPECT_THAT(user.pages, ElementsAre("-3 left"));
}

TEST_F(BuiltInLibraryTests, AssignsWhatTheTypeHolds)
{
    struct Assignment
    {
        std::int32_t id;
        double value;
        std::uint32_t expected;
    };
    const Assignment assignments[] = {
        {First, 3.9, 3},     {First, 300, 44},
        {First, -1.5, 255},  {First, std::numeric_limits<double>::quiet_NaN(), 0},
        {Measured, 1e30, 0}, {Measured, 65535, 65535},
    };
    Run([&](CHARTBuiltInLibrary& library) {
        for (const auto& [id, value, expected] : assignments) {
            library.ValueAssign(id, value);
            EXPECT_EQ(GetValue(id), expected) << value;
        }
    });
}

// How tall a page's text is depends on its lines.
TEST(MethodPageTests, MakesRoomForLongTexts)
{
    const auto getHeight = [](int lines, std::int32_t lineHeight) {
        CMethodPage page(u"Title");
        page.AddText(std::u16string(lines, u'\n') + u"end", {.width = 400, .lineHeight = lineHeight});
        return std::u16string(page.GetDocument().SelectSingleNode(u"//OverwriteSize/@controlHeight").Value());
    };
    EXPECT_EQ(getHeight(6, 16), u"100");
    EXPECT_EQ(getHeight(7, 16), u"112");
    EXPECT_EQ(getHeight(5, 20), u"100");
    EXPECT_EQ(getHeight(6, 20), u"120");
}
