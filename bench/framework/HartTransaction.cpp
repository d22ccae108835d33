#include "tests/framework/hart/HartInstance.h"
#include "tests/support/ServingThread.h"

#include <benchmark/benchmark.h>
#include <optional>

// One command to the device and back, through requests, documents, events and the frame's channel, without the time
// that a real line takes (half a second). It is to stay well below a millisecond.

namespace {

constexpr std::uint8_t Data[24] = {0, 1, 2, 3, 4, 5, 6, 7};

void TransactionOnOneThread(benchmark::State& state)
{
    const Threading::ApartmentScope frame;
    HartInstance instance;
    instance.access.Connect();
    for (auto _ : state) {
        instance.channel->SetReactions({HartChannel::Reaction::AnswerWithinRequest});
        benchmark::DoNotOptimize(instance.access.DataExchange(3, Data));
    }
}
BENCHMARK(TransactionOnOneThread);

/// As in an engineering tool: the worker thread asks, and the frame's thread answers.
void TransactionAcrossThreads(benchmark::State& state)
{
    const Threading::ApartmentScope worker;
    ServingThread frame;
    std::optional<HartInstance> instance;
    frame.Run([&] { instance.emplace(); });
    instance->access.Connect();
    for (auto _ : state)
        benchmark::DoNotOptimize(instance->access.DataExchange(3, Data));
    frame.Run([&] { instance.reset(); });
}
BENCHMARK(TransactionAcrossThreads)->UseRealTime();

} // namespace
