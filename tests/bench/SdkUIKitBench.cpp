/*
 * Measures two heavy uses of the SDK's UI kit: a settings page with 500 rows, and a theme with
 * 1000 styles. The page is created inside the running game and drawn by a SoftwareWindow, whose
 * Scroll supplies the slowest frame. The theme is a JSON file, written to a temporary folder that
 * is then added to the assets.
 */
#include "GameTestFolder.h"
#include "SoftwareWindow.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include "sdk/uikit/settings/SettingPage.h"
#include "tests/game/GamePlayer.h"
#include <benchmark/benchmark.h>

namespace game
{
namespace
{

// A settings page with 500 rows: time until its first frame, and the slowest frame while scrolling.
void ManySettings(benchmark::State& state)
{
    EnterGameTestFolder();
    GamePlayer player;
    player.Wait(1);
    SoftwareWindow window;
    window.Frames(30);
    Ref<Node> place = Scene::Root().Add("place");
    place->anchor = {{0, 0}, {1, 1}};
    place->layer = "NotifyLayer";
    const sdk::EntranceSetting row{.Name = "row",
                                   .Title = "A row",
                                   .Summary = "and what it is for",
                                   .Leading = "Assets/Kivo/UI/Bundle/Setting/ic_sound"};
    // All rows share the name "row", which lets the check below count them with FindAll.
    const std::vector<sdk::SettingItem> rows(500, row);
    double slowest = 0;
    for (auto _ : state)
    {
        Ref<sdk::SettingPage> page = sdk::SettingPage::Create({.PageItems = rows, .Container = place});
        window.Frames(1);

        state.PauseTiming();
        if (page->node.FindAll("row").size() != rows.size())
            state.SkipWithError("rows are missing");
        window.Frames(10);
        // Scroll starts its own count of the slowest frame, so the ten frames before it only let
        // the page settle.
        slowest = std::max(slowest, window.Scroll());
        // Removes the page and runs a frame before timing resumes, so the next page doesn't share
        // the place with this one.
        page->node.Destroy();
        window.Frames(1);
        state.ResumeTiming();
    }
    state.counters["slowest_ms"] = slowest;
}
BENCHMARK(ManySettings)->Iterations(5)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void ThousandStyles(benchmark::State& state)
{
    EnterGameTestFolder();
    TemporaryFolder folder;
    std::string styles;
    // Only the first style goes without a leading comma: i = 1 adds , "style_1": with a font size
    // of 1.
    for (int i = 0; i < 1000; ++i)
        styles += Format(R"({0}"style_{1}": {"font": {"size": {1}, "color": "#123456"}, "size": [1, 2]})",
                         i == 0 ? "" : ", ", i);
    // The four closing braces end the styles, Day, the themes and the whole object. The file is
    // written before its folder is added to the assets.
    Files::Write(folder.path + "/Resources/KivoTheme.json",
                 R"({"current": "Day", "themes": {"Day": {"colors": {"Ink": "#000000"}, "styles": {)" +
                     styles + "}}}}");
    Assets::AddFolder(folder.path);
    // Asks for the last of the 1000 styles, numbered 0 to 999.
    for (auto _ : state)
        if (!sdk::KivoTheme().FindStyle("style_999"))
            state.SkipWithError("there is no such style");
}
BENCHMARK(ThousandStyles)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace game
