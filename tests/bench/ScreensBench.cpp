#include "SoftwareWindow.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/menu/StatisticsView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/screens/play/ReliveView.h"
#include "tests/game/BoardPlayer.h"
#include <benchmark/benchmark.h>
#include <filesystem>

namespace game
{
namespace
{

// From the press that opens a screen to its first picture, without a graphics card, in a game that has just begun;
// and the slowest frame until it stands.
template <class Screen> void OpensFor(benchmark::State& state)
{
    std::filesystem::current_path(std::filesystem::path(PROGRAM).parent_path() / "../../tests/game");
    double slowest = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        auto player = std::make_unique<BoardPlayer>();
        player->WaitForBoard();
        SoftwareWindow window;
        window.Frames(60);
        window.slowest = 0;
        state.ResumeTiming();

        App::UI->OpenAsync<Screen>();
        while (!App::UI->GetUI<Screen>())
            window.Frames(1);
        window.Frames(1);

        state.PauseTiming();
        window.Frames(60);
        slowest = std::max(slowest, window.slowest);
        player.reset();
        state.ResumeTiming();
    }
    state.counters["slowest_ms"] = slowest;
}

template <class... Screens> bool Register()
{
    auto add = [](std::string_view name, auto measure) {
        benchmark::RegisterBenchmark(("Opens" + std::string(name)).c_str(), measure)
            ->Iterations(5)
            ->MeasureProcessCPUTime()
            ->Unit(benchmark::kMillisecond);
    };
    (add(detail::ClassName<Screens>(), OpensFor<Screens>), ...);
    return true;
}
const bool isRegistered =
    Register<MainBarView, ModeSelectView, StatisticsView, SettingsView, JourneySettingView, ReliveView,
             GameBuyItemView, FreeCoinsView, CareerArchievementView, CareerResultView>();

} // namespace
} // namespace game
