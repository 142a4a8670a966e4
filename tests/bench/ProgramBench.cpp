#include "kit/GameProcess.h"
#include "kit/TemporaryFolder.h"
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>
#include <thread>

namespace app
{
namespace
{

// Starts the program repeatedly in an invisible window, with the same saved data.
class Desktop
{
public:
    Desktop()
    {
        setenv("SDL_VIDEODRIVER", "dummy", true);
        setenv("SDL_AUDIODRIVER", "dummy", true);
    }

    std::unique_ptr<GameProcess> Play(const std::string& script)
    {
        std::ofstream(_folder.path + "/script") << script;
        return std::make_unique<GameProcess>("--data " + _folder.path + "/data --script " + _folder.path +
                                             "/script");
    }

    void SkipTutorial() { Play("tap btn_skip\nwait 1\nquit")->WaitForExit(); }

private:
    engine::TemporaryFolder _folder;
};

// Time from the start of the process until the first screen reacts to a tap, and peak memory use.
void Starts(benchmark::State& state, const std::string& firstButton)
{
    Desktop desktop;
    if (firstButton == "btn_new_game")
        desktop.SkipTutorial();

    for (auto _ : state)
    {
        auto start = std::chrono::steady_clock::now();
        auto program = desktop.Play("expect " + firstButton + "\ntree\nwait 1\ntree\nquit");
        bool isShown = program->WaitForOutput(firstButton);
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        program->WaitForOutput(firstButton); // one second later, when the music is loaded
        state.counters["MB"] = double(program->PeakMemory()) / 1024;
        if (program->WaitForExit() != 0 || !isShown)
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

// CPU usage while the game is open but nobody plays.
void Idles(benchmark::State& state, const std::string& script)
{
    Desktop desktop;
    desktop.SkipTutorial();
    auto program = desktop.Play(script + "wait 5\ntree\nwait 60\nquit");
    if (!program->WaitForOutput("UIRoot")) // printed by "tree"
        state.SkipWithError("it did not start");
    for (auto _ : state)
    {
        constexpr std::chrono::seconds Long(10);
        double before = program->CpuSeconds();
        std::this_thread::sleep_for(Long);
        state.counters["percent"] = (program->CpuSeconds() - before) * 100 / double(Long.count());
    }
    program->Signal(SIGTERM);
    program->WaitForExit();
}
BENCHMARK_CAPTURE(Idles, WithTheMenu, "")->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Idles, WithABoard, "tap btn_continue\n")
    ->Iterations(1)
    ->UseRealTime()
    ->Unit(benchmark::kSecond);

} // namespace
} // namespace app
