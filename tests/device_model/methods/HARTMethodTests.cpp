#include "device_model/methods/MethodExceptions.h"
#include "tests/device_model/methods/MethodBodyFixture.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

using HARTMethodTests = MethodBodyFixture;

TEST_F(HARTMethodTests, AsksBeforeItStarts)
{
    user.answers["##Question_Help"] = {"ok", "cancel"};
    model.GetOperations().ExecuteMethod(Question, u"UI");
    model.GetOperations().ExecuteMethod(Question, u"UI");
    const std::string start = "##Question_Help\n\n##METHOD_START_SCREEN_NOTE";
    EXPECT_THAT(user.pages, ElementsAre(start, "Sure?", start));
    EXPECT_EQ(user.endedRuns, 2);
}

TEST_F(HARTMethodTests, UndoesWhatDidNotEndWell)
{
    struct Ending
    {
        Body end;
        bool isReported;
    };
    const Ending endings[] = {
        {[](CHARTBuiltInLibrary& library) { library.method_abort(); }, false},
        {[](CHARTBuiltInLibrary& library) { library.Acknowledge(u"Go on?"); }, false},
        {[](CHARTBuiltInLibrary&) { throw std::runtime_error("failed"); }, true},
        {[](CHARTBuiltInLibrary&) { throw CBuiltInAbortException(AbortReason::Status, u""); }, true},
    };
    user.answers["Go on?"] = {"cancel"};
    for (const auto& [end, isReported] : endings) {
        user.pages = {};
        Run([&](CHARTBuiltInLibrary& library) {
            library.AddAbortMethod(Undo);
            end(library);
        });
        EXPECT_EQ(user.pages.back(), "Undone");
        EXPECT_EQ(!instance.TakeEvents("error").empty(), isReported);
    }

    user.pages = {};
    Run([](CHARTBuiltInLibrary& library) { library.AddAbortMethod(Undo); });
    Run([](CHARTBuiltInLibrary& library) { library.method_abort(); });
    EXPECT_THAT(user.pages, ElementsAre());
    EXPECT_EQ(user.endedRuns, 6);
}

TEST_F(HARTMethodTests, LeavesNoTracesWhenItWorksOnACopy)
{
    SetValue(SmallDevice::First, 5);
    std::vector<double> values;
    for (int i = 0; i < 2; ++i)
        Run(
            [&](CHARTBuiltInLibrary& library) {
                values.push_back(library.GetValue(SmallDevice::First));
                library.ValueAssign(SmallDevice::First, 9);
                values.push_back(library.GetValue(SmallDevice::First));
            },
            Copying);
    EXPECT_THAT(values, ElementsAre(5, 9, 5, 9));
    EXPECT_EQ(GetValue(SmallDevice::First, ImageView::Working), 5U);
}

// Else the device would stay occupied by a page that nobody sees. The next window would take what it hears for the
// pages and the end of its own method.
TEST_F(HARTMethodTests, WaitsForNobodyWhoHasClosedTheWindow)
{
    const Body body = [](CHARTBuiltInLibrary& library) {
        library.AddAbortMethod(Undo);
        library.AddAbortMethod(Undo);
        library.Acknowledge(u"Go on?");
    };
    user.operations = nullptr;
    user.onPage = [&] {
        model.GetOperations().CancelMethod();
        EXPECT_EQ(user.endedRuns, 1);
    };
    Run(body);
    EXPECT_THAT(user.pages, ElementsAre("Go on?"));
    EXPECT_EQ(user.endedRuns, 1);
    EXPECT_EQ(TakeUndoCount(), 2);

    user.operations = &model.GetOperations();
    user.onPage = [] {};
    user.answers["Go on?"] = {"cancel"};
    Run(body);
    EXPECT_THAT(user.pages, ElementsAre("Go on?", "Go on?", "Undone", "Undone"));
}

// It is running for others before it knows its control.
TEST_F(HARTMethodTests, TellsNoLateEndWhenItIsCancelledAtOnce)
{
    model.GetOperations().UseMethod(Question, [&](IMethod& method) {
        model.GetOperations().CancelMethod();
        method.Execute(u"UI", nullptr);
    });
    EXPECT_THAT(user.pages, ElementsAre());
    EXPECT_EQ(user.endedRuns, 0);
}

// The instance is closed while nobody looks at the pages any more.
TEST_F(HARTMethodTests, ComesToItsEndWhenTheInstanceIsClosed)
{
    const Body waits[] = {
        [](CHARTBuiltInLibrary& library) { library.Acknowledge(u"Anybody there?"); },
        [](CHARTBuiltInLibrary& library) { library.DelayWithoutCancel(1h, u"Wait"); },
        [](CHARTBuiltInLibrary& library) { library.Sleep(1h); },
        [](CHARTBuiltInLibrary& library) { library.ThrowIfCancelled(); },
    };
    user.operations = nullptr;
    const auto start = passingClock.Now();
    for (const Body& wait : waits) {
        bool hasGoneOn = false;
        Run([&](CHARTBuiltInLibrary& library) {
            library.AddAbortMethod(Undo);
            model.GetOperations().CloseMethod();
            wait(library);
            hasGoneOn = true;
        });
        EXPECT_FALSE(hasGoneOn);
    }
    EXPECT_EQ(passingClock.Now(), start);
}
