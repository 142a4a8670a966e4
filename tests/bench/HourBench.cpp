#include "SoftwareWindow.h"
#include "engine/core/Clock.h"
#include "engine/core/Threads.h"
#include "game/board/TileManager.h"
#include "game/flow/GameLogic.h"
#include "tests/game/BoardPlayer.h"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <ctime>
#include <filesystem>
#include <fstream>

namespace game
{
namespace
{

double MegabytesInUse()
{
    long pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages; // the second number
    return double(pages) * 4096 / 1e6;
}

// Of this thread alone: what else the machine does meanwhile doesn't count.
double CpuMilliseconds()
{
    std::timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Lets frames pass and draws each.
class Drawn
{
public:
    double slowest = 0; // milliseconds
    int slow = 0;       // frames that a player could notice

    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
        {
            double start = CpuMilliseconds();
            Scene::Frame(1 / 60.0f);
            _window.Draw();
            double took = CpuMilliseconds() - start;
            slowest = std::max(slowest, took);
            slow += took > 16;
        }
    }

private:
    SoftwareWindow _window;
};

void Play(const Board& board, const Move& move, Drawn& drawn)
{
    const TileManager& tiles = GameManager::Instance->Tiles();
    auto worldOf = [&](Cell cell) { return tiles.node.ToWorld(tiles.GridToUIPosition(cell)); };
    Cell cell = board.Find(move.tile)->cell, partner = board.Find(move.partner)->cell;
    Vec2 from = worldOf(cell), to = worldOf(cell + StepTo(move.direction) * move.distance);
    Scene::Press(from);
    drawn.Frames(6);
    for (int part = 1; part <= 12 && move.distance; ++part)
    {
        Scene::Drag(Mix(from, to, float(part) / 12));
        drawn.Frames(1);
    }
    Scene::Release(to);
    drawn.Frames(30);
    if (GameManager::Instance->IsMultipleSelectMode())
    {
        Scene::Press(worldOf(partner));
        drawn.Frames(6);
        Scene::Release(worldOf(partner));
    }
    drawn.Frames(60);
}

// Classic on the largest board, one game after the other, for an hour of the player's time.
void AnHourOfPlay(benchmark::State& state)
{
    std::filesystem::current_path(std::filesystem::path(PROGRAM).parent_path() / "../../tests/game");
    BoardPlayer player;
    LetFramesWait(true); // for what other threads load
    GameLogic& logic = GameLogic::Instance();
    for (auto _ : state)
    {
        Drawn drawn;
        drawn.Frames(120);
        drawn.slowest = drawn.slow = 0; // the start has its own measure
        while (Clock::Game() < 3600)
        {
            if (!logic.IsGameActive || GameManager::Instance->isTileAction)
                drawn.Frames(1);
            else if (GameManager::Instance->IsPropClickGuideStage())
                GameManager::Instance->ExitPropClickGuideStage();
            else
                Play(player.TheBoard(), player.TheBoard().FindMoves(1).at(0), drawn);

            bool isLost = GameManager::Instance && GameManager::Instance->board.GetTileCount() > 0 &&
                          GameManager::Instance->board.CheckLeftCount() == 0;
            if (!isLost && logic.InGameData)
                continue;
            drawn.Frames(300); // up to its result
            logic.EndGame(EEndPath::Fail);
            logic.CreateGame(ENumGameStyle::Classic, ENumGameMode::Hard, EStartPath::Play);
            drawn.Frames(120);
        }
        state.counters["slowest_ms"] = drawn.slowest;
        state.counters["slow_frames"] = drawn.slow;
        state.counters["MB"] = MegabytesInUse();
    }
}
BENCHMARK(AnHourOfPlay)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
} // namespace game
