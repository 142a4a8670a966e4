/*
 * Times software drawing: a full board redrawn by a painter that has drawn it before, a set of
 * sprites drawn by a new painter, and the measuring of one text that doesn't change. Board fills
 * the shared Scene root with sprites and texts, and its window renders what the scene holds into a
 * bitmap. The scene is built before each timed loop, so only the drawing or measuring itself is
 * counted.
 */
#include "SoftwareWindow.h"
#include "engine/assets/Assets.h"
#include "engine/tree/Scene.h"
#include "kit/Player.h"
#include <benchmark/benchmark.h>
#include <filesystem>

namespace engine
{

// A board in play.
struct Board
{
    // Declared before the window, so it is constructed first and destroyed last.
    Player player;
    SoftwareWindow window;

    explicit Board(SDL_Point size = SoftwareWindow::DesktopSize) : window(size)
    {
        Assets::AddFolder(std::filesystem::path(__FILE__).parent_path() /
                          "../../assets/Assets/QNGame/Bundles");
        Add("Textures/img_bg_game", {}, {2340, 2340});
        Add("Textures/Backgrounds/board_easy", {}, {1060, 1440});
    }

    Ref<Node> Add(const std::string& sprite, Vec2 position, Vec2 size)
    {
        Ref<Node> node = Scene::Root().Add(sprite);
        node->sprite = sprite;
        node->position = position;
        node->size = size;
        return node;
    }

    void AddTiles(int columns, int rows)
    {
        // The tiles fill a width of 1020 whatever the number of columns: 6 columns give a side of
        // 170, 10 give 102.
        const float side = 1020.f / columns;
        const std::string atlas = "Atlas/Tiles_mahjong/";
        const char* faces[] = {"wan_3", "bing_5", "tiao_7", "wind_east", "flower_mum", "flower_lotus"};
        for (int i = 0; i < columns * rows; ++i)
        {
            // Centres the grid on the origin: with 6 columns, x runs from -2.5 * 170 = -425 to
            // 425. The divisor must be a float, as 5 / 2 would give 2.
            Vec2 at{(i % columns - (columns - 1) / 2.f) * side, (i / columns - (rows - 1) / 2.f) * side};
            Add(atlas + "tile_mahjong_shadow", at, Vec2{1.2f, 1.2f} * side);
            Add(atlas + "tile_mahjong_body", at, Vec2{1, 1} * side);
            // 7 leaves 1 when divided by 6, so the faces repeat in their order: tiles 0 to 5 take
            // faces 0 to 5, and tile 6 starts again.
            Add(atlas + "icon_mahjong_" + faces[i * 7 % 6], at, Vec2{0.8f, 0.8f} * side);
        }
    }

    void AddTexts()
    {
        for (int i = 0; i < 30; ++i)
        {
            Ref<Node> node = Scene::Root().Add("text");
            node->text = "Stage " + std::to_string(i);
            // i / 3 is an integer division, so three texts share a row: text 29 stands at x = 320,
            // y = 800 + 9 * 36 = 1124.
            node->position = {(i % 3 - 1) * 320.f, 800 + i / 3 * 36.f};
            node->font.shadow = Color{0, 0, 0};
        }
    }
};

// Redraws the whole board, as when a popup dims it.
static void ABoardIsDrawn(benchmark::State& state)
{
    Board board({int(state.range(2)), int(state.range(3))});
    board.AddTiles(int(state.range(0)), int(state.range(1)));
    board.AddTexts();
    // Lets the painter draw the sprites and texts before timing begins, so the loop measures
    // redraws and not first draws.
    board.window.Frames(30);
    for (auto _ : state)
        board.window.DrawAll();
}
BENCHMARK(ABoardIsDrawn)
    ->Args({6, 8, SoftwareWindow::DesktopSize.x, SoftwareWindow::DesktopSize.y})
    ->Args({10, 12, SoftwareWindow::DesktopSize.x, SoftwareWindow::DesktopSize.y})
    ->Args({10, 12, SoftwareWindow::PhoneSize.x, SoftwareWindow::PhoneSize.y})
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

static void TheFirstFrameOfAScreen(benchmark::State& state)
{
    Board board;
    const char* sprites[] = {"btn_purple",  "btn_gold",     "btn_red",     "btn_settings", "btn_grey",
                             "panel_water", "title_blue",   "icon_coin",   "icon_gift",    "icon_star_on",
                             "badge_plus",  "badge_free",   "img_bar_top", "title_red",    "badge_lock",
                             "hand",        "title_purple", "icon_replay", "badge_price",  "icon_check"};
    for (const char* sprite : sprites)
        board.Add(std::string("Atlas/UI_common/") + sprite, {}, {240, 180});
    for (auto _ : state)
        board.window.DrawForTheFirstTime();
}
BENCHMARK(TheFirstFrameOfAScreen)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

static void TheSizeOfAnUnchangedText(benchmark::State& state)
{
    Player player;
    Node& node = Scene::Root();
    node.text = "Twins with nothing between them leave the pond";
    for (auto _ : state)
        benchmark::DoNotOptimize(node.TextSize(400));
}
BENCHMARK(TheSizeOfAnUnchangedText);

} // namespace engine
