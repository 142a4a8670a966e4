#include "kit/Program.h"
#include "kit/TemporaryFolder.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>

namespace app
{
namespace
{

// From the command until the first screen stands in the window and takes a tap, and what the program takes at most.
void Starts(benchmark::State& state, const std::string& firstButton)
{
    engine::TemporaryFolder folder;
    auto play = [&](const std::string& script) {
        std::ofstream(folder.path + "/script") << script;
        return std::make_unique<Program>("--data " + folder.path + "/data --script " + folder.path +
                                         "/script");
    };
    setenv("SDL_VIDEODRIVER", "dummy", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    if (firstButton == "btn_new_game") // of somebody who knows the game
        play("tap btn_skip\nwait 1\nquit")->End();

    for (auto _ : state)
    {
        auto start = std::chrono::steady_clock::now();
        auto program = play("expect " + firstButton + "\ntree\nwait 1\ntree\nquit");
        bool isShown = program->Says(firstButton);
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        program->Says(firstButton); // a second later, when its music is there, too
        state.counters["MB"] = double(program->PeakMemory()) / 1024;
        if (program->End() != 0 || !isShown)
            state.SkipWithError("it did not start");
    }
}
BENCHMARK_CAPTURE(Starts, WithTheTutorial, "btn_skip")
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Starts, WithTheMenu, "btn_new_game")
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace app
