#pragma once

#include "device_model/DataMethods.h"
#include "device_model/HARTDeviceModel.h"
#include "device_model/PrimitiveParameter.h"
#include "device_model/methods/MethodExceptions.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "interfaces/ui/UserInterfaces.h"
#include "positioner/DeviceCatalogue.h"
#include "tests/device_model/services/FakeInstance.h"
#include "tests/support/PassingClock.h"
#include "tests/support/PositionerAccess.h"
#include "tests/support/ResponseWindow.h"
#include "tests/support/ScriptedUser.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <gtest/gtest.h>
#include <string_view>
#include <utility>

/// The driver's device model with all its methods, a positioner on a valve, and a user who answers at once. All time
/// passes as it would, but nobody waits for it.
class MethodFixture : public testing::Test
{
protected:
    MethodFixture()
    {
        user.operations = &model.GetOperations();
        instance.control = &user;
        model.Initialize(CreateInitializers(model));
        line.TakeCommands();
    }

    /// As a user starts it.
    void Run(std::u16string_view method)
    {
        EXPECT_TRUE(model.GetOperations().ExecuteMethodByName(method, OnlineControl));
    }
    /// Runs a valve test for its window. Returns the error that the window gets.
    std::string RunTest(std::u16string_view name, ResponseWindow& window)
    try {
        const std::int32_t id = model.GetOperations().GetMethodByName(name)->GetId();
        model.GetOperations().UseMethod(
            id, [&](IMethod& method) { dynamic_cast<IGraphTest&>(method).RunTest(window, GetOnlineValues()); });
        return {};
    } catch (const cancel_exception& error) {
        return error.what();
    } catch (...) {
        return ToUtf8(CaptureCurrentException(SourceLocation(u"RunTest")).GetErrorText());
    }
    CValueWrapper& GetOnlineValue(std::int32_t id)
    {
        return GetOnlineValues().GetPrimitiveParameter(id).GetValueWrapper();
    }
    /// Acts once the device has received the command so often.
    void After(std::int32_t command, int times, const std::function<void()>& act)
    {
        line.TakeCommands();
        line.onExchange = [=, this, seen = 0]() mutable {
            seen += static_cast<int>(std::ranges::count(line.TakeCommands(), command));
            if (seen < times)
                return;
            const auto last = std::exchange(line.onExchange, [] {}); // It must live until it has returned.
            act();
        };
    }
    IVirtualMemory& GetOnlineValues() { return model.GetParameters().GetVirtualMemory(DataSetId::Online); }

    PassingClock clock;
    SimulatedPositioner positioner;
    PositionerAccess line{positioner};
    ScriptedUser user;
    FakeInstance instance;
    CHARTDeviceModel model{instance.GetInterfaces(line), OfflineControl, OnlineControl};
};
