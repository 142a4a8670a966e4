#include "CpuTime.h"
#include "GameTestFolder.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Random.h"
#include "game/flow/GameLogic.h"
#include "tests/game/BoardPlayer.h"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace game
{
namespace
{

// CPU time of an input event and the frame that follows, in milliseconds.
double MeasureFrame(const std::function<void()>& touch)
{
    double start = CpuMilliseconds();
    touch();
    Scene::Frame(1 / 60.0f);
    return CpuMilliseconds() - start;
}

// Plays a game on the largest board with everything except drawing: dealing, moves, removals and saving.
// Measures the slowest frame, which a player could notice as a stutter.
void FramesOfAGame(benchmark::State& state)
{
    EnterGameTestFolder();
    BoardPlayer player;
    player.WaitForBoard();
    GameLogic::Instance().EndGame(EEndPath::OnlyExit);
    GameLogic::Instance().CreateGame(ENumGameStyle::Classic, ENumGameMode::Hard, EStartPath::Play);

    player.WaitForBoard();
    SetFramesWaitForWorkers(false);               // frames don't wait, as in a window
    Scene::Root().Child("txt_stage")->TextSize(); // loads the fonts, as the first frame does

    double slowest = 0;
    Vec2 from, to;
    int step = 0;
    auto touch = [&] {
        if (!GameLogic::Instance().IsGameActive || GameManager::Instance->isTileAction)
            return;
        const int part = step++ % 8; // of a move: a press, six drags, a release
        if (part == 0)
        {
            const std::vector<Move> moves = player.TheBoard().FindMoves(5);
            const Move& move = moves[Random::Int(0, int(moves.size()))];
            const Cell cell = player.TheBoard().Find(move.tile)->cell;
            from = player.WorldOf(cell);
            to = player.WorldOf(cell + OffsetOf(move.direction) * move.distance);
            Scene::Press(from);
        }
        else if (part < 7)
            Scene::Drag(Lerp(from, to, float(part + 1) / 7));
        else
            Scene::Release(to);
    };
    for (auto _ : state)
    {
        if (!GameLogic::Instance().IsGameActive)
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // worker threads load the levels
        slowest = std::max(slowest, MeasureFrame(touch));
    }
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(FramesOfAGame)->Iterations(6000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace game
