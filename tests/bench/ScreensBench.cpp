/*
 * Measures how long screens and levels take to open in a freshly started game, and the slowest
 * frame around it. Each case is an Opening, three functions that Measure calls in turn: prepare
 * outside the timing, press inside it, and isOpen after each frame until it holds. The cases are
 * registered while the program's globals are initialised, through Register and Add, so no
 * BENCHMARK macro is needed.
 */
#include "GameTestFolder.h"
#include "SoftwareWindow.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/journey/JourneyUnlockView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/menu/StatisticsView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/screens/play/ReliveView.h"
#include "tests/game/BoardPlayer.h"
#include <benchmark/benchmark.h>

namespace game
{
namespace
{

// Plain function pointers, so the lambdas given for them must not capture anything; what they need
// comes from the player or the game's singletons.
struct Opening
{
    void (*prepare)(BoardPlayer& player); // called in a new game
    void (*press)(BoardPlayer& player);
    bool (*isOpen)();
};

// Time from the press that opens a screen to its first frame, with software rendering, and the slowest frame
// until it is fully shown.
void Measure(benchmark::State& state, const Opening& opening)
{
    EnterGameTestFolder();
    double slowest = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        // Each iteration gets a new player, so a screen is not already open from the one before.
        auto player = std::make_unique<BoardPlayer>();
        player->WaitForBoard();
        opening.prepare(*player);
        SoftwareWindow window;
        window.Frames(60);
        // Forgets the frames of the start, so that only those after the press count.
        window.slowest = 0;
        state.ResumeTiming();

        opening.press(*player);
        // Runs until isOpen holds, so an Opening must lead to that state without further touches.
        while (!opening.isOpen())
            window.Frames(1);
        // If the screen is open right after the press, the loop above runs no frame. This one
        // makes sure that it is drawn within the measured time.
        window.Frames(1);

        state.PauseTiming();
        window.Frames(60);
        slowest = std::max(slowest, window.slowest);
        player.reset();
        state.ResumeTiming();
    }
    state.counters["slowest_ms"] = slowest;
}

void Add(const std::string& name, const Opening& opening)
{
    benchmark::RegisterBenchmark(name.c_str(), Measure, opening)
        ->Iterations(5)
        ->MeasureProcessCPUTime()
        ->Unit(benchmark::kMillisecond);
}

// Opens the menu, with the Journey unlocked.
void GoToTheMenu(BoardPlayer& player)
{
    JourneyLogic::ForceSaveJourneyUnlockShow();
    GameLogic::Instance().EndGame(EEndPath::OnlyExit);
    App::UI->CloseAll();
    App::UI->OpenAsync<MainBarView>();
    player.Wait(2);
}

// The fold expression calls Add once per screen type, with the class name in the name of the
// benchmark. These cases need no preparation and count as open once GetUI finds the screen.
template <class... Screens> bool Register()
{
    (Add("Opens" + std::string(ClassName<Screens>()),
         {[](BoardPlayer&) {}, [](BoardPlayer&) { App::UI->OpenAsync<Screens>(); },
          [] { return bool(App::UI->GetUI<Screens>()); }}),
     ...);
    Add("OpensTheJourney", {GoToTheMenu, [](BoardPlayer& player) { player.Tap("btn_journey"); },
                            [] { return Scene::Root().Child("obj_level")->Visible(); }});
    // Here a level counts as open when its board has tiles. The instance is tested first, as there
    // may be none in the menu.
    Add("BeginsALevel",
        {GoToTheMenu, [](BoardPlayer&) { GameLogic::Instance().CreateJourneyGame(); },
         [] { return GameManager::Instance && GameManager::Instance->board.GetTileCount(); }});
    // The value only lets a constant be initialised with this call.
    return true;
}
const bool isRegistered =
    Register<MainBarView, ModeSelectView, StatisticsView, SettingsView, JourneySettingView, ReliveView,
             GameBuyItemView, FreeCoinsView, CareerArchievementView, CareerResultView, JourneyUnlockView>();

} // namespace
} // namespace game
