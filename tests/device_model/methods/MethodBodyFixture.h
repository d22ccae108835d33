#pragma once

#include "device_model/methods/HARTBuiltInLibrary.h"
#include "device_model/methods/MethodDefinition.h"
#include "device_model/methods/MethodFactory.h"
#include "tests/device_model/services/DeviceModelFixture.h"
#include "tests/support/PassingClock.h"
#include "tests/support/ScriptedUser.h"

#include <functional>
#include <gmock/gmock.h>
#include <utility>

/// Runs what the test writes as a method of the small device, before a user who confirms everything.
class MethodBodyFixture : public DeviceModelFixture
{
protected:
    using Body = std::function<void(CHARTBuiltInLibrary&)>;

    enum MethodId : std::int32_t
    {
        Tested = 100,
        Copying,
        Question,
        Undo,
    };

    MethodBodyFixture()
    {
        for (const MethodDefinition& definition : definitions)
            model.GetMethodStore().AddMethod(CreateMethod(definition, model.GetMethodEnvironment()));
        model.GetMethodEnvironment().createParameters = [](IVirtualMemory& memory) {
            SmallDevice::AddParameters(memory, nullptr);
        };
        user.operations = &model.GetOperations();
        instance.control = &user;
    }
    ~MethodBodyFixture() override
    {
        s_body = nullptr;
        s_undoCount = 0;
    }

    void Run(Body body, MethodId method = Tested)
    {
        s_body = std::move(body);
        model.GetOperations().ExecuteMethod(method, u"UI");
    }

    static int TakeUndoCount() { return std::exchange(s_undoCount, 0); }

    PassingClock passingClock;
    ScriptedUser user;

private:
    inline static Body s_body;
    inline static int s_undoCount = 0;
    static constexpr MethodDefinition definitions[] = {
        {Tested, u"Tested", [](CHARTBuiltInLibrary& library) { s_body(library); }, {.showsStartScreen = false}},
        {Copying,
         u"Copying",
         [](CHARTBuiltInLibrary& library) { s_body(library); },
         {.showsStartScreen = false, .usesWorkingCopy = true}},
        {Question, u"Question", [](CHARTBuiltInLibrary& library) { library.Acknowledge(u"Sure?"); }},
        {Undo, u"Undo",
         [](CHARTBuiltInLibrary& library) {
             ++s_undoCount;
             library.Acknowledge(u"Undone");
         }},
    };
};
