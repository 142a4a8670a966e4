/*
 * Times the engine's scene tree: frames with running animations, hit tests, opening and laying out
 * a templated screen, and signals. Each benchmark builds its scene in a SceneFixture, which ends
 * the shared Scene before and after use so that nothing is carried over to the next one. Feel, Row
 * and Screen are the components registered for the templates, while DealBoard builds a large tree
 * in code.
 */
#include "engine/assets/Assets.h"
#include "engine/templates/Template.h"
#include "engine/tree/Scene.h"
#include <benchmark/benchmark.h>
#include <filesystem>

namespace engine
{

namespace // the engine has a Screen, too
{

struct Feel : Component
{
    // The second argument is the fallback: a template without this setting keeps its scale of 1
    // when pressed.
    float pressScale = Setting("pressScale", 1.f);
    Feel()
    {
        node.pressed.Connect(this, [this] { node.scale = pressScale; });
        node.released.Connect(this, [this] { node.scale = 1; });
    }
};

struct Row : Component
{
    // These lookups run when the component is constructed, so they are part of the time it takes
    // to open a screen.
    Ref<Node> title = Child("txt_title"), summary = Child("txt_summary"), icon = Child("img_icon");
    Ref<Feel> buy = Child<Feel>("btn_buy");
};

struct Screen : Component
{
    float spread = Setting("spread", 0.f);
    Ref<Node> content = Child("content"), coins = Child("txt_coins"), close = Child("btn_close");
};

} // namespace

struct SceneFixture
{
    SceneFixture()
    {
        Scene::End();
        // Comes before any template is added, so the component types are known when a screen is
        // built from one.
        Register<Feel, Row, Screen>();
        Assets::AddFolder(std::filesystem::path(__FILE__).parent_path() / "templates");
    }
    ~SceneFixture() { Scene::End(); }
};

// ---- A board of 150 tiles, each with shadow, body, face and frame, and some more around it.

struct Tile : Component
{
    Tile()
    {
        // The empty handler gives the tile's press signal a listener without adding work of its
        // own.
        node.pressed.Connect(this, [] {});
    }
};

// Builds about 1000 nodes: 150 tiles with five parts each make 900, and 100 flowers and the two
// parents bring them to 1002. The result lists the 150 tiles first, then the flowers.
static std::vector<Ref<Node>> DealBoard()
{
    std::vector<Ref<Node>> tiles;
    Ref<Node> board = Scene::Root().Add("board");
    for (int i = 0; i < 150; ++i)
    {
        Ref<Node> tile = tiles.emplace_back(board->Add("tile"));
        // Ten tiles to a row, centred on the origin: tile 0 is at (-450, -840), tile 149 at (450,
        // 840).
        tile->position = {float(i % 10) * 100 - 450, float(i / 10) * 120 - 840};
        tile->size = {100, 120};
        for (const char* part : {"shadow", "body", "face", "frame", "shine"})
            tile->Add(part)->size = {90, 110};
        tile->Add<Tile>();
    }
    Ref<Node> flowers = Scene::Root().Add("flowers");
    while (tiles.size() < 250)
        tiles.push_back(flowers->Add("flower"));
    return tiles;
}

static void FrameOf1000NodesWith200Changes(benchmark::State& state)
{
    SceneFixture program;
    std::vector<Ref<Node>> tiles = DealBoard();
    // Odd indices move and even ones fade, 100 of each. The list has 250 entries, so the last 50
    // of the 200 are flowers. The duration is so long that the animations are still running while
    // frames are measured.
    for (int i = 0; i < 200; ++i)
        i % 2 ? tiles[i]->MoveTo({0, 0}, 1e6f) : tiles[i]->FadeTo(0.5f, 1e6f);
    for (auto _ : state)
        Scene::Frame(1 / 60.f);
}
BENCHMARK(FrameOf1000NodesWith200Changes)->Unit(benchmark::kMillisecond);

static void FindsTheTileUnderAFinger(benchmark::State& state)
{
    SceneFixture program;
    DealBoard();
    // The point lies 10 units from the centre of the first tile, (-450, -840), in both directions.
    for (auto _ : state)
        benchmark::DoNotOptimize(Scene::HitTest({-440, -830}));
}
BENCHMARK(FindsTheTileUnderAFinger)->Unit(benchmark::kMillisecond);

static void OpensAScreen(benchmark::State& state)
{
    SceneFixture program;
    // Opens the screen once before timing, so that the work of a first use isn't counted here;
    // OpensAScreenForTheFirstTime measures that.
    Scene::Root().AddTemplate("Shop/Screen")->Destroy();
    for (auto _ : state)
    {
        Ref<Node> screen = Scene::Root().AddTemplate("Shop/Screen");
        state.PauseTiming();
        screen->Destroy();
        // Runs a frame of zero length after Destroy while timing is paused, so cleaning up stays
        // out of the result and no time passes in the scene.
        Scene::Frame(0);
        state.ResumeTiming();
    }
}
BENCHMARK(OpensAScreen)->Unit(benchmark::kMillisecond);

static void OpensAScreenForTheFirstTime(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        SceneFixture program;
        state.ResumeTiming();
        Scene::Root().AddTemplate("Shop/Screen");
        state.PauseTiming();
        // The fixture's destructor runs after timing has resumed. Ending the scene here keeps the
        // bulk of that work out of the measurement.
        Scene::End();
        state.ResumeTiming();
    }
}
BENCHMARK(OpensAScreenForTheFirstTime)->Unit(benchmark::kMillisecond);

static void LaysOutAScreen(benchmark::State& state)
{
    SceneFixture program;
    Ref<Node> screen = Scene::Root().AddTemplate("Shop/Screen");
    for (auto _ : state)
        screen->LayOutNow();
}
BENCHMARK(LaysOutAScreen)->Unit(benchmark::kMillisecond);

static void TellsTenListeners100000Times(benchmark::State& state)
{
    SceneFixture program;
    // Declared after the fixture, so the signal is gone before the fixture ends the scene whose
    // root is named in its connections.
    Signal<int> signal;
    int sum = 0;
    for (int i = 0; i < 10; ++i)
        signal.Connect(&Scene::Root(), [&](int number) { sum += number; });
    for (auto _ : state)
        for (int i = 0; i < 100'000; ++i)
            signal(i);
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(TellsTenListeners100000Times)->Unit(benchmark::kMillisecond);

} // namespace engine
