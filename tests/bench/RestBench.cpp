/*
 * Measures the processor use of the running program while nobody touches it, as the difference of
 * its CPU time over ten seconds of sleep. A first run skips the tutorial, and the measured run
 * then starts with the same data folder.
 */
#include "kit/Program.h"
#include "kit/TemporaryFolder.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>
#include <thread>

namespace app
{
namespace
{

// How much of a processor the open window takes while the player only looks.
void Rests(benchmark::State& state, const std::string& script)
{
    engine::TemporaryFolder folder;
    // The temporary stream closes at the end of its statement, so the script is complete before
    // the program starts.
    auto play = [&](const std::string& script) {
        std::ofstream(folder.path + "/script") << script;
        return std::make_unique<Program>("--data " + folder.path + "/data --script " + folder.path +
                                         "/script");
    };
    setenv("SDL_VIDEODRIVER", "dummy", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    play("tap btn_skip\nwait 1\nquit")->End();
    auto program = play(script + "wait 5\ntree\nwait 60\nquit");
    program->Says("UIRoot"); // in the tree
    for (auto _ : state)
    {
        constexpr std::chrono::seconds Long(10);
        double before = program->CpuSeconds();
        std::this_thread::sleep_for(Long);
        // 0.3 CPU seconds in 10 seconds give 3 percent.
        state.counters["percent"] = (program->CpuSeconds() - before) * 100 / double(Long.count());
    }
    program->Signal(SIGTERM);
    program->End();
}
BENCHMARK_CAPTURE(Rests, WithTheMenu, "")->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Rests, WithABoard, "tap btn_continue\n")
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

} // namespace
} // namespace app
