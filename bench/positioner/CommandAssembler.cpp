/*
 * Times the unpacking of responses, the packing of requests and the definition of all commands.
 * The first two also report allocations per pass, which replacements of the global `operator new`
 * and `operator delete` make countable. `Device` provides an assembler with an initialised online
 * data set and defined commands, and is built before the timing starts.
 */
#include "device_model/CommandAssembler.h"

#include "device_model/CommandSelector.h"
#include "device_model/CommonServices.h"
#include "device_model/Parameters.h"
#include "device_model/VirtualMemory.h"
#include "positioner/CommandInitializer.h"
#include "positioner/HARTParameterInitializer.h"
#include "tests/support/Hex.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <new>

// Atomic, as any thread may allocate. It is initialised at compile time, so allocations made while
// other statics are constructed are counted properly too.
static std::atomic<std::size_t> allocations = 0;

// Holds for the whole program. The standard array form calls this one, so arrays count as well.
[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocations;
    if (void* block = std::malloc(size))
        return block;
    throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* block) noexcept
{
    std::free(block);
}

// The compiler may choose this form when it knows the size, so it too must match the `malloc`
// above.
[[gnu::noinline]] void operator delete(void* block, std::size_t) noexcept
{
    std::free(block);
}

namespace {

// Members are built in order of declaration: the services and parameters must come before the
// memory and the assembler, whose constructors take them.
struct Device
{
    Device()
    {
        parameters.AddVirtualMemory(memory, DataSetId::Online);
        parameters.SetActiveVirtualMemory(DataSetId::Online);
        CHARTParameterInitializer(memory, &services).Initialize();
        CCommandSelector selector(services);
        CCommandInitializer(assembler, selector).Initialize();
        // Says which device variables the dynamic ones are.
        assembler.DisassembleResponse({50, 0}, FromHex(u"06000405"), nullptr);
    }

    CCommonServices services;
    CParameters parameters;
    CVirtualMemory memory{services, u"OnlineParameters", DataSetKind::Online};
    CCommandAssembler assembler{services, parameters};
};

/// Runs the function, and shows how many allocations it makes: the number must not grow with that of the items.
template <typename Function>
void Measure(benchmark::State& state, Function function)
{
    // Taken just before the loop, so the setup doesn't count. The average divides by the passes:
    // 500 allocations in 100 passes show as 5.
    const std::size_t before = allocations;
    for (auto _ : state)
        function();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

} // namespace

static void UnpackResponse(benchmark::State& state)
{
    const Device device;
    const CCommandIdentifier command{static_cast<std::int32_t>(state.range(0)), 0};
    // Zeros, as many as the command's response needs. The buffer is made before the measurement,
    // so its own allocation isn't counted.
    const std::vector<std::uint8_t> response(device.assembler.GetResponseLength(command));
    Measure(state, [&] { device.assembler.DisassembleResponse(command, response, nullptr); });
}
// 2 items, 9, and 58.
BENCHMARK(UnpackResponse)->ArgName("command")->Arg(1)->Arg(3)->Arg(9);

static void PackRequest(benchmark::State& state)
{
    const Device device;
    const CCommandIdentifier command{static_cast<std::int32_t>(state.range(0)), 0};
    Measure(state, [&] { benchmark::DoNotOptimize(device.assembler.AssembleRequest(command)); });
}
// 1 item, 21, and 50.
BENCHMARK(PackRequest)->ArgName("command")->Arg(19)->Arg(156)->Arg(524);

static void DefineCommands(benchmark::State& state)
{
    Device device;
    for (auto _ : state) {
        // A new assembler in each pass makes every definition start from nothing. The time
        // includes destroying the assembler and the selector.
        CCommandAssembler assembler(device.services, device.parameters);
        CCommandSelector selector(device.services);
        CCommandInitializer(assembler, selector).Initialize();
    }
}
BENCHMARK(DefineCommands)->Unit(benchmark::kMicrosecond);
