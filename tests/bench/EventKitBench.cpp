/*
 * Times EventKit as it tells ten listeners: each timed iteration dispatches 100,000 events, which
 * makes a million calls of Counter::Add.
 */
#include "engine/tree/Service.h"
#include "framework/events/EventKit.h"
#include <benchmark/benchmark.h>

namespace game
{

struct Counter : Service
{
    int sum = 0;
    void Add(int number) { sum += number; }
};

static void EventKitTellsTenListeners(benchmark::State& state)
{
    constexpr Event<int> OnTold{"OnTold"};
    EventKit kit;
    Counter counters[10];
    for (Counter& counter : counters)
        kit.AddEvent(OnTold, &counter, &Counter::Add);
    for (auto _ : state)
        for (int i = 0; i < 100'000; ++i)
            kit.DispatchEvent(OnTold, i);
    // Uses a result, so that the compiler can't drop the additions.
    benchmark::DoNotOptimize(counters[9].sum);
}
BENCHMARK(EventKitTellsTenListeners)->Unit(benchmark::kMillisecond);

} // namespace game
