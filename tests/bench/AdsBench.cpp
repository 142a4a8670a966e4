/*
 * Measures the slowest rendered frame in three phases of showing ads: the banner appearing, the
 * full-screen ad opening, and the same ad closing. Each iteration starts a new player and window,
 * and the window's slowest value is cleared between phases so that none inherits a spike from
 * another.
 */
#include "GameTestFolder.h"
#include "SoftwareWindow.h"
#include "engine/tasks/Finally.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "tests/game/BoardPlayer.h"
#include <benchmark/benchmark.h>

namespace game
{
namespace
{

// Renders frame by frame until the node exists or is gone, then 60 frames more to include what
// follows the change. The caller must have triggered the change already, as nothing else ends the
// loop.
void WatchUntil(SoftwareWindow& window, const std::string& node, bool isThere)
{
    while (bool(Scene::Root().FindChild(node)) != isThere)
        window.Frames(1);
    window.Frames(60);
}

// The slowest frames with software rendering while a banner appears and a full-screen ad opens and closes.
void ShowsTestAds(benchmark::State& state)
{
    EnterGameTestFolder();
    GamePlayer::hasTestAds = true;
    Finally none([] { GamePlayer::hasTestAds = false; });
    double banner = 0, fullScreen = 0, end = 0;
    for (auto _ : state)
    {
        BoardPlayer player;
        player.WaitForBoard();
        SoftwareWindow window;
        // Reads the window's maximum and resets it in one step. The results live outside the loop,
        // so they are maxima over all iterations.
        auto slowestSince = [&](double& slowest) {
            slowest = std::max(slowest, std::exchange(window.slowest, 0));
        };
        window.Frames(120);
        window.slowest = 0;
        for (int stage = 0; stage < 3; ++stage)
            StatisticsManager::UpdateBPlay();
        WatchUntil(window, "banner", true);
        slowestSince(banner);

        App::UI->OpenAsync<FreeCoinsView>();
        window.Frames(60);
        // Drops the cost of opening the view, which would otherwise count towards the ad.
        window.slowest = 0;
        player.Tap("FreeCoinsView/card/btn_UseHammerCount");
        WatchUntil(window, "full_screen_ad", true);
        slowestSince(fullScreen);
        while (!Scene::Root().Child("btn_ad_close")->Visible())
            player.Wait(1);
        player.Tap("btn_ad_close");
        WatchUntil(window, "full_screen_ad", false);
        slowestSince(end);
    }
    state.counters["banner_ms"] = banner;
    state.counters["full_screen_ad_ms"] = fullScreen;
    state.counters["end_ms"] = end;
}
BENCHMARK(ShowsTestAds)->Iterations(5)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace game
