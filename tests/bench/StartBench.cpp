#include "kit/Program.h"
#include "kit/TemporaryFolder.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>

namespace app
{

// From the command until the loading screen stands in the window, and what the program takes at most.
static void ShowsItsFirstScreen(benchmark::State& state)
{
    engine::TemporaryFolder folder;
    std::ofstream(folder.path + "/script") << "expect txt_title\ntree\nwait 1\ntree";
    setenv("SDL_VIDEODRIVER", "dummy", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    for (auto _ : state)
    {
        auto start = std::chrono::steady_clock::now();
        Program program("--data " + folder.path + " --script " + folder.path + "/script");
        bool shown = program.Says("txt_title");
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        program.Says("txt_title"); // a second later, when its music is there, too
        state.counters["MB"] = double(program.PeakMemory()) / 1024;
        program.Signal(SIGTERM);
        if (program.End() != 0 || !shown)
            state.SkipWithError("it did not start");
    }
}
BENCHMARK(ShowsItsFirstScreen)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace app
