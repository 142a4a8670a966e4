/*
 * Measures how levels are loaded, first from the shipped catalog and then from a catalog of 1000
 * downloaded levels. The first benchmark reports CPU time of the whole process; the second steps
 * frames until the new catalog is active and records the slowest frame and the growth of the heap.
 * A local web server supplies the catalog, while the level files are put in the data folder
 * beforehand.
 */
#include "CpuTime.h"
#include "GamePlayer.h"
#include "GameTestFolder.h"
#include "engine/assets/Data.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/Gzip.h"
#include "game/catalogs/LevelData.h"
#include "game/player/RemoteConfigManager.h"
#include "kit/Memory.h"
#include "kit/WebServer.h"
#include "sdk/core/values/Hash.h"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace game
{
namespace
{

// CPU time that the start of the game spends on loading the shipped level catalog.
void OpensTheShippedLevels(benchmark::State& state)
{
    EnterGameTestFolder();
    for (auto _ : state)
    {
        GamePlayer player;
        player.Wait(0.5f);
        RemoteConfigManager::Instance().level = RemoteLevelConfig{.cfg_ver = "1"}; // forces another selection
        const double start = CpuMilliseconds();
        // Steps frames without advancing game time until the task ends, so the time covers just
        // the loading.
        for (Task opening = JourneyLevelCatalogLogic::InitAsync(); opening.Running();)
            Scene::Frame(0);
        // Manual time is given in seconds, hence the division. Work on other threads counts too,
        // because the default clock covers the process.
        state.SetIterationTime((CpuMilliseconds() - start) / 1000);
        state.counters["levels"] = JourneyLevelCatalogLogic::CurrentLevelCount();
    }
}
BENCHMARK(OpensTheShippedLevels)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// Writes downloaded levels of typical size. Returns the server's response with the catalog that lists them.
std::string Download(const std::string& version, int count)
{
    LevelCatalogConfig catalog{.catalogVersion = version};
    for (int id = 1; id <= count; ++id)
    {
        JourneyLevelData level{.gridConfig = {3}, .levelInfo = {.name = ToText(id), .difficulty = 1}};
        // Fills 10 columns by 12 rows. The last value depends on the id, so levels differ: for id
        // 7, tile 25 lies at (5, 2) and gets 175 % 30 + 1 = 26.
        for (int i = 0; i < 120; ++i)
            level.tiles.push_back({i % 10, i / 10, (i * id) % 30 + 1});
        const std::string file = GzipCompress(ToJson(level)), name = Format("Level_{0}.bytes", id);
        Files::Write(ThisDevice().dataFolder + "/QNGame/LevelConfigs/" + version + "/" + name, file);
        // Hash and size describe the compressed bytes as written to disk, not the JSON inside.
        catalog.levels.push_back({id, name, sdk::HashOf(file, 64), (long long)file.size()});
    }
    return WebServer::Page(GzipCompress(ToJson(catalog)));
}

// While the game runs in a window: main thread time of the slowest frame, and peak memory use.
void Activates1000DownloadedLevels(benchmark::State& state)
{
    EnterGameTestFolder();
    GamePlayer player;
    player.Wait(0.5f);
    // Activates a catalog before the measurement, so that the loop below times a switch during
    // play.
    JourneyLevelCatalogLogic::InitAsync();
    player.Wait(0.1f);
    const std::string version = "90000000", catalog = Download(version, 1000);
    // Answers every request with the catalog, whatever the path, so the level files themselves
    // can't come from here.
    WebServer server([&](const std::string&) { return catalog; });
    RemoteConfigManager::Instance().level = RemoteLevelConfig{.prefix = server.url, .cfg_ver = version};
    SetFramesWaitForWorkers(false);

    const size_t before = HeapBytesInUse();
    // Starts at the initial use, so the difference reported at the end can't be negative.
    size_t most = before;
    double slowest = 0;
    for (auto _ : state)
    {
        JourneyLevelCatalogLogic::InitAsync();
        while (JourneyLevelCatalogLogic::CurrentConfigVersion() != version ||
               JourneyLevelCatalogLogic::CurrentLevelCount() != 1000)
        {
            // Counts the main thread alone: neither the work of other threads nor the sleep below
            // adds to a frame.
            const double start = CpuMilliseconds(CLOCK_THREAD_CPUTIME_ID);
            Scene::Frame(1 / 60.f);
            slowest = std::max(slowest, CpuMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
            most = std::max(most, HeapBytesInUse());
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
        }
    }
    state.counters["slowest_ms"] = slowest;
    state.counters["MB"] = double(most - before) / (1 << 20);
}
// One iteration is enough, since the new version would already be active in a second one.
BENCHMARK(Activates1000DownloadedLevels)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

} // namespace
} // namespace game
