/*
 * Measures the debug tools in two ways. One benchmark fills the panel with many rows and renders
 * it in this process; the other starts the game as a separate process and sends it requests from a
 * desktop tool, recording response times and the game's CPU use.
 */
#include "GameTestFolder.h"
#include "SoftwareWindow.h"
#include "kit/GameProcess.h"
#include "sdk/debug/panel/DebugOptionsController.h"
#include "tests/game/GamePlayer.h"
#include "tests/sdk/debug/DesktopTool.h"
#include <benchmark/benchmark.h>

namespace game
{
namespace
{

// The debug panel with 1,000 rows: time until its first frame, and the slowest frame while scrolling.
void ThousandOptions(benchmark::State& state)
{
    EnterGameTestFolder();
    GamePlayer player;
    player.Wait(1);
    SoftwareWindow window;
    sdk::DebugOptionsController& panel = sdk::DebugOptionsController::Instance();
    // Mixes the kinds of rows: row 3 is bare, row 5 has both a copy button and details, and row 15
    // has details only.
    for (int i = 0; i < 1000; ++i)
    {
        auto row = panel.AddOption("Many/Option " + ToText(i), "content " + ToText(i));
        if (i % 3)
            row->AddCopyButton();
        if (i % 5 == 0)
            row->SetDetails([] { return R"({"initial_coin": 400, "level_reward": 25})"; }, [] {});
    }
    double slowest = 0, opening = 0;
    for (auto _ : state)
    {
        // Lets the previous round's closing settle before the maximum is cleared.
        window.Frames(30);
        window.slowest = 0;
        panel.ShowOptions("Many");
        window.Frames(10);
        opening = std::max(opening, window.slowest);
        slowest = std::max(slowest, window.Scroll());
        panel.CloseAll();
    }
    state.counters["opening_ms"] = opening;
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(ThousandOptions)->Iterations(3)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

using Milliseconds = std::chrono::duration<double, std::milli>;
using RealClock = std::chrono::steady_clock;

// The coroutine is suspended while it waits for the response, so it takes its arguments by value:
// the shared pointer keeps the list alive however late the answer comes.
Task Call(Ref<sdk::JsonRpcPeer> game, std::shared_ptr<std::vector<double>> answers)
{
    const auto start = RealClock::now();
    co_await game->SendRequest("client.remote.config");
    answers->push_back(Milliseconds(RealClock::now() - start).count());
}

// A desktop tool sends requests to the running game at a fixed rate for five seconds. Responses come with
// the game's next frame, so a late response means a late frame.
void CallsASecond(benchmark::State& state)
{
    // Must be set before the game starts, because the child process inherits the environment. The
    // dummy drivers let it run without a display or sound device.
    setenv("SDL_VIDEODRIVER", "dummy", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    Player player;
    TemporaryFolder folder;
    sdk::DesktopTool tool;
    app::GameProcess game("--kivo_debug=true --data " + folder.path + " --kivo_ws_client_ip_port=" +
                          tool.Address() + " >/dev/null"); // an unread pipe would block the game
    if (!sdk::WaitFor([&] { return !tool.gameAddress.empty(); }))
        return state.SkipWithError("the game did not come");
    tool.Connect(tool.gameAddress);
    auto answers = std::make_shared<std::vector<double>>();
    for (auto _ : state)
    {
        const auto start = RealClock::now();
        const double cpu = game.CpuSeconds();
        const size_t all = size_t(5 * state.range(0));
        // Ends when all responses are in, not when all requests are sent: 50 at a rate of 10, or
        // 5000 at a rate of 1000.
        for (size_t sent = 0; answers->size() < all;)
        {
            const double seconds = Milliseconds(RealClock::now() - start).count() / 1000;
            // Sends as many requests as are due by now. At a rate of 1000, 250 must be out after
            // 0.25 seconds, so a late round catches up and the average rate holds.
            for (; sent < std::min(all, size_t(seconds * double(state.range(0)))); ++sent)
                Call(*tool.game, answers);
            Scene::Frame(0.0005f);
            std::this_thread::sleep_for(std::chrono::microseconds(500));
        }
        state.counters["cpu_percent"] =
            (game.CpuSeconds() - cpu) * 100'000 / Milliseconds(RealClock::now() - start).count();
    }
    std::ranges::sort(*answers);
    state.counters["median_ms"] = answers->at(answers->size() / 2);
    // With 50 answers this is index 49, the same as the slowest; with 5000 it is index 4950.
    state.counters["99%_ms"] = answers->at(answers->size() * 99 / 100);
    state.counters["slowest_ms"] = answers->back();
    game.Signal(SIGKILL);
    game.WaitForExit();
}
BENCHMARK(CallsASecond)->Arg(10)->Arg(1000)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace game
