#include "device_model/DataMethods.h"
#include "device_model/HARTDeviceModel.h"
#include "positioner/DeviceCatalogue.h"
#include "tests/device_model/services/FakeInstance.h"
#include "tests/support/PassingClock.h"
#include "tests/support/PositionerAccess.h"
#include "tests/support/ResponseWindow.h"
#include "tests/support/ScriptedUser.h"

#include <benchmark/benchmark.h>

namespace {

struct Workplace
{
    Workplace()
    {
        user.operations = &model.GetOperations();
        instance.control = &user;
        model.Initialize(CreateInitializers(model));
    }

    PassingClock clock;
    SimulatedPositioner positioner;
    PositionerAccess line{positioner};
    ScriptedUser user;
    FakeInstance instance;
    CHARTDeviceModel model{instance.GetInterfaces(line), u"Offline", u"Online"};
};

} // namespace

/// A test of 90 s, which reads samples all the time. The time is that of the driver and of the simulated device. It
/// must stay far below the time that the device takes, or samples would pile up there: `share` is one of the other.
static void RunStepTest(benchmark::State& state)
{
    Workplace workplace;
    ResponseWindow window;
    IOperations& operations = workplace.model.GetOperations();
    auto& test = dynamic_cast<IGraphTest&>(*operations.GetMethodByName(u"fNormalStep"));
    const auto start = workplace.clock.Now();
    for (auto _ : state)
        test.RunTest(window, workplace.model.GetParameters().GetVirtualMemory(DataSetId::Online));
    const std::chrono::duration<double> deviceTime = workplace.clock.Now() - start;
    state.counters["share"] =
        benchmark::Counter(deviceTime.count(), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(RunStepTest)->Unit(benchmark::kMillisecond);

/// From the start to the end of a method that shows no page. It copies no data set, so it takes a small part of what a
/// new one takes; see `ParameterInitializer.cpp`.
static void RunSmallMethod(benchmark::State& state)
{
    Workplace workplace;
    for (auto _ : state)
        workplace.model.GetOperations().ExecuteMethodByName(u"fPreSP", u"Online");
}
BENCHMARK(RunSmallMethod)->Unit(benchmark::kMicrosecond);
