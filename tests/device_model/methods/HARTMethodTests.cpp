#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/MethodDefinition.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodFactory.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/PassingClock.h"
#include "tests/support/ScriptedUser.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

enum MethodId : std::int32_t
{
    Question = 100,
    Undo,
    Tested,
};

/// What the body of the tested method does.
std::function<void(CHARTBuiltInLibrary&)> work;

constexpr MethodDefinition definitions[] = {
    {Question, u"Question", [](CHARTBuiltInLibrary& library) { library.Acknowledge(u"Sure?"); }},
    {Undo, u"Undo", [](CHARTBuiltInLibrary& library) { library.Acknowledge(u"Undone"); }},
    {Tested, u"Tested", [](CHARTBuiltInLibrary& library) { work(library); }, {.showsStartScreen = false}},
};

class HARTMethodTests : public DeviceModelFixture
{
protected:
    HARTMethodTests()
    {
        for (const MethodDefinition& definition : definitions)
            model.GetMethodStore().AddMethod(CreateMethod(definition, model.GetMethodEnvironment()));
        user.operations = &model.GetOperations();
        instance.control = &user;
    }
    ~HARTMethodTests() override { work = nullptr; }

    void Run(std::function<void(CHARTBuiltInLibrary&)> body)
    {
        work = std::move(body);
        model.GetOperations().ExecuteMethod(Tested, u"UI");
    }

    PassingClock passingClock;
    ScriptedUser user;
};

} // namespace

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
    const std::function<void(CHARTBuiltInLibrary&)> endings[] = {
        [](CHARTBuiltInLibrary& library) { library.method_abort(); },
        [](CHARTBuiltInLibrary&) { throw std::runtime_error("failed"); },
        [](CHARTBuiltInLibrary&) { throw CBuiltInAbortException(AbortReason::Status, u""); },
        [](CHARTBuiltInLibrary& library) {
            library.GetEnvironment().communication.ExecuteCommand({SmallDevice::ReadPair, 0});
            library.Acknowledge(u"Go on?");
        },
    };
    user.answers["Go on?"] = {"cancel"};
    for (const auto& end : endings) {
        user.pages.clear();
        Run([&](CHARTBuiltInLibrary& library) {
            library.AddAbortMethod(Undo);
            end(library);
        });
        EXPECT_EQ(user.pages.back(), "Undone");
    }
    user.pages.clear();
    Run([](CHARTBuiltInLibrary& library) { library.AddAbortMethod(Undo); });
    EXPECT_THAT(user.pages, ElementsAre());
    EXPECT_EQ(user.endedRuns, 5);
}
