/*
 * Compares a call to an object on another thread with a bare change of turns between two threads.
 * Each pass times one handover there and back and then one call of `Add`, and keeps both durations
 * in lists. After the loop the medians and their ratio become counters of the benchmark. The
 * counter object is made on the serving thread, while the benchmark's own thread makes the calls.
 */
#include "platform/com/Proxy.h"
#include "platform/threads/Apartment.h"
#include "tests/support/ServingThread.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

// A call to an object of another thread, beside the least that two threads need to take turns. The call is to take
// less than twice as long.

namespace {

class ICounter : public IUnknown
{
public:
    static constexpr Guid Iid = u"33333333-0000-4000-8000-000000000001"_guid;
    virtual HRESULT Add(std::int32_t number) = 0;
};

class Counter : public ComObject<ICounter>
{
public:
    HRESULT Add(std::int32_t number) override
    {
        m_sum += number;
        return S_OK;
    }

private:
    std::int64_t m_sum = 0;
};

class CounterProxy : public Proxy<ICounter>
{
public:
    using Proxy::Proxy;
    HRESULT Add(std::int32_t number) override { return Call(&ICounter::Add, number); }
};

/// Two threads that hand a turn to and fro.
class Handover
{
public:
    // Returns only when the other thread has taken its turn and given it back, so one run is two
    // notifications and two waits.
    void RunThereAndBack()
    {
        Give(Turn::There);
        Await(Turn::Here);
    }
    // Has to run before the object goes: destroying a thread that is still joinable ends the
    // program. `None` satisfies every wait, so the other thread wakes, leaves its loop and can be
    // joined.
    void End()
    {
        Give(Turn::None);
        m_other.join();
    }

private:
    enum class Turn
    {
        Here,
        There,
        None,
    };

    // The turn changes under the lock, so a waiter can't miss it between its check and its sleep.
    // The notification follows the unlocking, so the woken thread needn't wait for the mutex.
    // `None` goes to `m_there`, where the other thread waits.
    void Give(Turn turn)
    {
        {
            const std::lock_guard lock(m_lock);
            m_turn = turn;
        }
        (turn == Turn::Here ? m_here : m_there).notify_one();
    }
    // The condition is checked before sleeping and after each waking, so neither an early
    // notification nor a spurious waking does harm.
    void Await(Turn turn)
    {
        std::unique_lock lock(m_lock);
        (turn == Turn::Here ? m_here : m_there).wait(lock, [&] { return m_turn == turn || m_turn == Turn::None; });
    }

    std::mutex m_lock;
    std::condition_variable m_here;
    std::condition_variable m_there;
    Turn m_turn = Turn::Here;
    // Stays the last member: members are initialised in order of declaration, and the thread uses
    // the lock, both conditions and the turn at once.
    std::thread m_other{[this] {
        for (;;) {
            Await(Turn::There);
            // `Await` returns for `None` as well, so the turn itself has to tell whether to answer
            // or to stop.
            if (m_turn == Turn::None)
                return;
            Give(Turn::Here);
        }
    }};
};

using Microseconds = std::chrono::duration<double, std::micro>;

template <typename Function>
double Measure(Function function)
{
    const auto start = std::chrono::steady_clock::now();
    function();
    return Microseconds(std::chrono::steady_clock::now() - start).count();
}

// Needs at least one duration. An even number gives the upper of the two middle values: 4, 1, 3, 2
// gives 3, at index 2. The list is a copy, so the partial sorting doesn't disturb the caller's.
double Median(std::vector<double> durations)
{
    std::ranges::nth_element(durations, durations.begin() + durations.size() / 2);
    return durations[durations.size() / 2];
}

/// Both take turns, so that the ratio of their medians holds whatever else the machine does.
void CallAcrossThreads(benchmark::State& state)
{
    RegisterProxy<CounterProxy>();
    const Threading::ApartmentScope joined;
    ServingThread other;
    SharedObject shared;
    other.Run([&] { shared = SharedObject(static_cast<ICounter*>(MakeCom<Counter>().Get())); });
    const auto counter = shared.Get<ICounter>();
    Handover handover;

    std::vector<double> bare;
    std::vector<double> calls;
    for (auto _ : state) {
        bare.push_back(Measure([&] { handover.RunThereAndBack(); }));
        calls.push_back(Measure([&] { counter->Add(1); }));
    }
    handover.End();

    state.counters["bare_us"] = Median(bare);
    state.counters["call_us"] = Median(calls);
    // Medians of 10 for the bare handover and 15 for the call give 1.5, which is within the limit
    // of 2.
    state.counters["ratio"] = Median(calls) / Median(bare);
}
BENCHMARK(CallAcrossThreads)->UseRealTime()->Repetitions(3);

} // namespace
