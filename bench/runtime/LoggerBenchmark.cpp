/*
 * Times the logger in two cases: an entry below the configured level, and an error that is written
 * out. For the first it also counts allocations, through replacements of the global `operator new`
 * and `operator delete`. Both benchmarks stop with an error if the logger refuses its
 * configuration, as the times would then mean nothing.
 */
#include "runtime/RingLogger.h"

#include <benchmark/benchmark.h>
#include <cstdint>
#include <cstdlib>
#include <new>

namespace {

// One count for each thread, so allocations that other threads make meanwhile stay out of the
// result.
thread_local std::uint64_t allocationCount = 0;

} // namespace

[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++allocationCount;
    if (void* const memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}

/// Every call of the frame asks for an entry at the lowest level. What it costs when nobody wants it:
static void SuppressedLogEntry(benchmark::State& state)
{
    CRingLogger logger([](std::string_view) {});
    if (!logger.Configure(u"<Configuration logLevel='2'/>"))
        return state.SkipWithError("the log is off");

    const std::uint64_t before = allocationCount;
    for (auto _ : state)
        benchmark::DoNotOptimize(logger.Log(LogLevel::LibraryTrace, u"DTM1", SourceLocation(u"CDTMBase::_InitNew"),
                                            u"a message that is longer than any short text"));
    // A total over all passes, not an average: it stays 0 only if no pass allocates, and a single
    // allocation in each would show as the number of iterations.
    state.counters["allocations"] = static_cast<double>(allocationCount - before);
}
BENCHMARK(SuppressedLogEntry);

static void WrittenLogEntry(benchmark::State& state)
{
    CRingLogger logger([](std::string_view) {});
    // `/dev/null` discards what it gets, so the time of a disk doesn't enter the result.
    if (!logger.Configure(u"<Configuration outFile='/dev/null'/>"))
        return state.SkipWithError("the log is off");
    for (auto _ : state)
        benchmark::DoNotOptimize(
            logger.Log(LogLevel::Error, u"DTM1", SourceLocation(u"CDTMBase::_InitNew"), u"message"));
}
BENCHMARK(WrittenLogEntry);
