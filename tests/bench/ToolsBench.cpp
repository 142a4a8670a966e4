/*
 * Measures how the panel copes with many rows. The rows are built once, outside the timed loop;
 * each of the 3 iterations then opens the panel, scrolls it and closes it, and both counters keep
 * the worst value of all iterations.
 */
#include "Folder.h"
#include "SoftwareWindow.h"
#include "sdk/debug/panel/DebugOptionsController.h"
#include "tests/game/GamePlayer.h"
#include <benchmark/benchmark.h>

namespace game
{
namespace
{

// The developers' panel with 1,000 rows: until its first picture, and the slowest frame while it is scrolled.
void ThousandOptions(benchmark::State& state)
{
    GoToTheGamesTests();
    GamePlayer player;
    player.Wait(1);
    SoftwareWindow window;
    sdk::DebugOptionsController& panel = sdk::DebugOptionsController::Instance();
    for (int i = 0; i < 1000; ++i)
    {
        auto row = panel.AddOption("Many/Option " + ToText(i), "content " + ToText(i));
        // Of the 1,000 rows, 666 get a copy button and 200 get details, so rows of different kinds
        // are mixed.
        if (i % 3)
            row->AddCopyButton();
        if (i % 5 == 0)
            row->SetDetails([] { return R"({"initial_coin": 400, "level_reward": 25})"; }, [] {});
    }
    double slowest = 0, opening = 0;
    for (auto _ : state)
    {
        window.Frames(30);
        // Drops what the 30 idle frames recorded, so that only the opening counts.
        window.slowest = 0;
        panel.ShowOptions("Many");
        window.Frames(10);
        opening = std::max(opening, window.slowest);
        slowest = std::max(slowest, window.Scroll());
        panel.CloseAll();
    }
    state.counters["opening_ms"] = opening;
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(ThousandOptions)->Iterations(3)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace game
