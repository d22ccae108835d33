#include "frame/Instance.h"

#include "core/DTMCore.h"
#include "frame/HartChannel.h"
#include "frame/positioner/SimulatedPositioner.h"
#include "platform/threads/Apartment.h"

#include <benchmark/benchmark.h>

namespace {

ComPtr<IDtm> Create()
{
    void* dtm = nullptr;
    ThrowIfFailed(CDTMCore::Create(IDtm::Iid, &dtm));
    return ComPtr<IDtm>::Attach(static_cast<IDtm*>(dtm));
}

/// From the request of the frame until the instance is configured. Another one of the process has loaded the texts.
void CreateInstance(benchmark::State& state)
{
    const Threading::ApartmentScope apartment;
    const auto frame = MakeCom<FrameHost>();
    Instance first(frame, Create(), u"FIRST");
    first.StartNew();
    const Text deviceType = first.GetDeviceTypes().at(0);

    for (auto _ : state) {
        Instance instance(frame, Create(), u"DEVICE");
        // Most tools name the language for each instance, and with its country.
        VariantBool isSet = VARIANT_FALSE;
        const bool hasStarted = instance.StartNew();
        instance.Get<IDtm>()->SetLanguage(1033, &isSet);
        if (!hasStarted || !instance.SetDeviceType(deviceType) || !instance.Configure() || !IsTrue(isSet))
            state.SkipWithError("The instance doesn't start.");
        state.PauseTiming();
        instance.Release();
        state.ResumeTiming();
    }
}
BENCHMARK(CreateInstance)->Unit(benchmark::kMillisecond);

/// The time is the driver's own. On a real line it is `lineSeconds` more, for so many `transactions`. Five would do:
/// one to identify the device, and one each for tag, descriptor and date, for the message, for the long tag, and for
/// the dynamic variables.
void Upload(benchmark::State& state)
{
    const Threading::ApartmentScope apartment;
    const auto frame = MakeCom<FrameHost>();
    SimulatedPositioner device;
    const auto channel = MakeCom<HartChannel>(device);
    Instance instance(frame, Create(), u"DEVICE");
    instance.StartNew();
    instance.SetDeviceType(instance.GetDeviceTypes().at(0));
    instance.Configure();
    instance.Connect(channel.Get());
    instance.Upload(); // The first one also makes the connection.

    const auto start = channel->GetLineTime();
    channel->TakeCalls();
    for (auto _ : state) {
        if (!instance.Upload())
            state.SkipWithError("The parameters could not be read.");
    }
    const std::chrono::duration<double> lineTime = channel->GetLineTime() - start;
    using Counter = benchmark::Counter;
    state.counters["transactions"] = Counter(static_cast<double>(channel->TakeCalls().size()), Counter::kAvgIterations);
    state.counters["lineSeconds"] = Counter(lineTime.count(), Counter::kAvgIterations);
}
BENCHMARK(Upload)->Unit(benchmark::kMillisecond);

} // namespace
