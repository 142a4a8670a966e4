/*
 * Plays the game with simulated touches for 3600 seconds of game time, then reports the slowest
 * frame, the number of slow frames and the memory in use. The main loop calls PlayOn for one step
 * at a time, which either clears what blocks play or hands a move to Play, and then asks IsOver
 * whether a new game is needed. Frames run through the window, so they are drawn and measured as
 * play goes on.
 */
#include "GameTestFolder.h"
#include "SoftwareWindow.h"
#include "engine/tasks/Clock.h"
#include "game/flow/GameLogic.h"
#include "tests/game/BoardPlayer.h"
#include <benchmark/benchmark.h>
#include <fstream>
#include <iostream>

namespace game
{
namespace
{

double MegabytesInUse()
{
    // Both numbers are read into the same variable, so the second replaces the first. If the file
    // can't be read, the result is 0.
    long pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages; // second number: resident pages
    // Counts pages of 4096 bytes and megabytes of a million bytes: 25,000 pages give 102.4.
    return double(pages) * 4096 / 1e6;
}

void Play(const Board& board, const Move& move, SoftwareWindow& window)
{
    // Copies both cells before the first touch, so the later steps don't have to look up tiles
    // that the move may have changed. Both tiles must be on the board, as the results of Find are
    // dereferenced.
    const Cell cell = board.Find(move.tile)->cell, partner = board.Find(move.partner)->cell;
    const Vec2 from = BoardPlayer::WorldOf(cell),
               to = BoardPlayer::WorldOf(cell + OffsetOf(move.direction) * move.distance);
    Scene::Press(from);
    window.Frames(6);
    // A move of distance 0 skips the drags and becomes a tap. Otherwise the twelfth drag ends
    // exactly at the target.
    for (int part = 1; part <= 12 && move.distance; ++part)
    {
        Scene::Drag(Lerp(from, to, float(part) / 12));
        window.Frames(1);
    }
    Scene::Release(to);
    window.Frames(30);
    // In this mode the release alone doesn't finish the move: the partner has to be tapped as
    // well.
    if (GameManager::Instance->IsMultipleSelectMode())
    {
        Scene::Press(BoardPlayer::WorldOf(partner));
        window.Frames(6);
        Scene::Release(BoardPlayer::WorldOf(partner));
    }
    window.Frames(60);
}

// Makes the next move, or waits or closes what prevents it.
void PlayOn(BoardPlayer& player, SoftwareWindow& window)
{
    // The order matters: a popup is closed before anything else is tried, and a move is made only
    // when the game is active and no tile action is running.
    if (player.ClosePopup())
        window.Frames(30);
    else if (!GameLogic::Instance().IsGameActive || GameManager::Instance->isTileAction)
        window.Frames(1);
    else if (GameManager::Instance->IsPropClickGuideStage())
        GameManager::Instance->ExitPropClickGuideStage();
    else
        Play(player.TheBoard(), player.AnyMove(), window);
}

bool IsOver()
{
    const Ref<GameManager> game = GameManager::Instance;
    // An empty board doesn't count as lost; tiles must remain while CheckLeftCount gives 0.
    const bool isLost = game && game->board.GetTileCount() > 0 && game->board.CheckLeftCount() == 0;
    return isLost || !GameLogic::Instance().InGameData;
}

// Plays Classic for one hour of game time: on the smallest board until the first loss, then on the largest.
void AnHourOfPlay(benchmark::State& state)
{
    EnterGameTestFolder();
    BoardPlayer player;
    GameLogic& logic = GameLogic::Instance();
    for (auto _ : state)
    {
        SoftwareWindow window({int(state.range(0)), int(state.range(1))});
        window.Frames(120);
        window.slowest = window.slow = 0; // excludes the start, which ProgramBench measures
        int stage = 0, stages = 0;        // the current one, and how many were played in the last ten minutes
        for (int minute = 0; Clock::Game() < 3600;)
        {
            if (logic.InGameData && std::exchange(stage, logic.InGameData->Stage) != stage)
                ++stages;
            // The clock is in seconds, minute in minutes: the first check comes at once, the next
            // ones at 600 and 1200 seconds.
            if (Clock::Game() >= 60 * minute)
            {
                std::cerr << "An hour of play: " << minute << " minutes\n"; // progress
                minute += 10;
                if (std::exchange(stages, 0) == 0)
                    return state.SkipWithError("no stage has begun in ten minutes");
            }
            PlayOn(player, window);
            if (!IsOver())
                continue;
            // 300 frames of 1/60 second are five seconds.
            window.Frames(300); // until the result screen is open
            logic.EndGame(EEndPath::Fail);
            logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Hard, EStartPath::Play);
            window.Frames(120);
        }
        state.counters["slowest_ms"] = window.slowest;
        state.counters["slow_frames"] = window.slow;
        state.counters["MB"] = MegabytesInUse();
    }
}
BENCHMARK(AnHourOfPlay)
    ->Args({SoftwareWindow::DesktopSize.x, SoftwareWindow::DesktopSize.y})
    ->Args({SoftwareWindow::PhoneSize.x, SoftwareWindow::PhoneSize.y})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

} // namespace
} // namespace game
