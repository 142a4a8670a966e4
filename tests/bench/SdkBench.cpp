/*
 * Times the SDK's services on a desktop: channel calls that are answered by an echo, reads and
 * writes of stored properties, the opening of the store, and the reporting of events. Each
 * benchmark begins with a Desktop, which points the shared device at a temporary data folder and
 * registers the services. Level is the common payload of the calls and events.
 */
#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "kit/Memory.h"
#include "kit/TemporaryFolder.h"
#include "phone/NativeHost.h"
#include "phone/RegisterServices.h"
#include "sdk/core/analytics/KivoAnalytics.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/consent/ConsentManager.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/storage/AppProperty.h"
#include <benchmark/benchmark.h>

namespace sdk
{
namespace
{

struct Desktop
{
    engine::TemporaryFolder folder;

    Desktop()
    {
        // Set before the services are registered, so that they find the temporary folder from the
        // start.
        engine::ThisDevice().dataFolder = folder.path;
        Log::SetRuntimeLevel(LogLevel::Warning);
        phone::RegisterServices();
    }
    ~Desktop()
    {
        // The scene ends while the data folder still exists: the folder member is destroyed only
        // after this body has run.
        engine::Scene::End();
        engine::ThisDevice().dataFolder.clear();
    }
};

std::shared_ptr<phone::NativeHost> Echo()
{
    auto host = std::make_shared<phone::NativeHost>();
    // Returns the payload unchanged, so the time measured is that of the channel and not of a
    // handler's work.
    host->AddHandler("echo", [](const KivoValue& payload) { return payload; });
    return host;
}

const KivoMap Level{{"level", 3},
                    {"level_name", "main_easy_3"},
                    {"item_category", "main"},
                    {"result", "fail"},
                    {"duration", 61'000},
                    {"level_duration", 61'000},
                    {"revive", 0},
                    {"score", 812},
                    {"total_score", 1311},
                    {"item_id", "seq_3"},
                    {"diff_pool", "seq"},
                    {"cfg_ver", "26070801"}};

// Round-trip time of a channel call while nothing else runs.
void ACallWaitsForItsAnswer(benchmark::State& state)
{
    Desktop desktop;
    KivoChannel channel(Echo());
    for (auto _ : state)
        channel.WaitFor(channel.InvokeAsync("echo", Level));
}
BENCHMARK(ACallWaitsForItsAnswer)->UseRealTime()->Unit(benchmark::kMicrosecond);

void AHundredCallsAreAnsweredInAFrame(benchmark::State& state)
{
    Desktop desktop;
    KivoChannel channel(Echo());
    for (auto _ : state)
    {
        // The calls are started without waiting for their results; a single frame of the scene
        // then follows within the same timed iteration.
        for (int i = 0; i < 100; ++i)
            channel.InvokeAsync("echo", Level);
        engine::Scene::Frame(1 / 60.f);
    }
}
BENCHMARK(AHundredCallsAreAnsweredInAFrame)->UseRealTime()->Unit(benchmark::kMicrosecond);

const PropertyKey Music = PropertyKey::DeviceScopeSetting("music");

void APropertyIsRead(benchmark::State& state)
{
    Desktop desktop;
    // Stores a value that differs from the fallback below, so the reads are of a property that
    // exists.
    AppProperty::Set(Music, true);
    for (auto _ : state)
        benchmark::DoNotOptimize(AppProperty::Get(Music, false));
}
BENCHMARK(APropertyIsRead)->Unit(benchmark::kNanosecond);

void APropertyIsWritten(benchmark::State& state)
{
    Desktop desktop;
    int number = 0;
    for (auto _ : state)
        AppProperty::Set(Music, ++number);
}
BENCHMARK(APropertyIsWritten)->Unit(benchmark::kNanosecond);

void TheStoreIsOpened(benchmark::State& state)
{
    Desktop desktop;
    // Gives the store 200 entries, with the keys "0" to "199", so that opening it has something to
    // load.
    for (int i = 0; i < 200; ++i)
        AppProperty::Set(PropertyKey::General(std::to_string(i)), i);
    for (auto _ : state)
    {
        state.PauseTiming();
        // Ends the scene and registers the services anew without timing, which leaves the first
        // read after it to be measured.
        engine::Scene::End();
        phone::RegisterServices();
        state.ResumeTiming();
        benchmark::DoNotOptimize(AppProperty::Get(Music, false));
    }
}
BENCHMARK(TheStoreIsOpened)->Iterations(50)->UseRealTime()->Unit(benchmark::kMillisecond);

void AnEventIsReported(benchmark::State& state)
{
    Desktop desktop;
    KivoAnalytics& analytics = KivoAnalytics::Instance();
    // Initialisation and consents come before the first event and outside the loop, so they don't
    // add to the time per event.
    analytics.Initialize();
    ConsentManager::Instance().RefreshConsents();
    for (auto _ : state)
        analytics.LogEvent("level_end", Level);

    // After the timing, measures how much the heap grows with 100,000 more events. A result of 1
    // MB means 10 bytes kept per event.
    const auto before = double(engine::HeapBytesInUse());
    for (int i = 0; i < 100'000; ++i)
        analytics.LogEvent("level_end", Level);
    state.counters["MB after 100000"] = (double(engine::HeapBytesInUse()) - before) / 1e6;
}
BENCHMARK(AnEventIsReported)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace sdk
