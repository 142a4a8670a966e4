#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "sdk/uikit/theme/KivoTheme.h"
#include "uikit/KitPlayer.h"

namespace game
{
namespace
{

using sdk::FontWeight;
using sdk::KivoTheme;

TEST(KivoFontFamilyTest, PicksTheNearestWeight)
{
    Player player;
    const sdk::KivoFont light{FontWeight::W300, "light"}, bold{FontWeight::W700, "bold"},
        none{FontWeight::W500, ""};
    EXPECT_EQ((sdk::KivoFontFamily{"", false, {none, light, bold}}.GetFontForWeight(FontWeight::W500)->font),
              "light");
    EXPECT_EQ((sdk::KivoFontFamily{"", false, {bold, light}}.GetFontForWeight(FontWeight::W500)->font),
              "bold");
    EXPECT_EQ((sdk::KivoFontFamily{"", true, {light, bold}}.GetFontForWeight(FontWeight::W900)->font),
              "light");
    EXPECT_FALSE((sdk::KivoFontFamily{"", false, {none}}.GetFontForWeight(FontWeight::W500)));
}

struct ThemeTest : testing::Test
{
    // Restarts with these themes instead of the game's own.
    void Begin(const std::string& themes)
    {
        Files::Write(folder.path + "/Resources/KivoTheme.json", themes);
        Assets::AddFolder(folder.path);
        player.Restart();
        KivoTheme::Instance();
        player.Wait(0.5f);
        player.Errors(); // missing colors are logged
    }

    TemporaryFolder folder;
    GamePlayer player;
};

TEST_F(ThemeTest, StylesComeFromTheCurrentTheme)
{
    Begin(R"({"current": "Day", "themes": {
        "Day": {"colors": {"Ink": "#000000"}, "styles": {
            "title": {"font": {"size": 50, "color": "Ink"}}, "a:b": {"alpha": 0.5}}},
        "Night": {"colors": {"Ink": "#FFFFFF"}, "styles": {
            "title": {"font": {"color": "Ink"}}, "wrong": {"colour": 1}}}}})");
    KivoTheme& themes = KivoTheme::Instance();
    EXPECT_EQ(themes.GetThemeNames(), (std::vector<std::string>{"Day", "Night"}));
    Ref<Node> title = Scene::Root().Add("title");
    title->Add<sdk::KivoUIBase>()->SetStyleCode("title");
    EXPECT_EQ(title->font.size, 50);
    EXPECT_EQ(title->font.color, (Color{0, 0, 0}));
    EXPECT_TRUE(themes.FindStyle("a:b"));

    themes.SetCurrentTheme("Night");
    EXPECT_EQ(title->font.color, (Color{0, 0, 0})) << "open pages keep their look";
    title->Get<sdk::KivoUIBase>()->SetStyleCode("title");
    EXPECT_EQ(title->font.color, Color());
    EXPECT_EQ(title->font.size, 50);
    EXPECT_TRUE(themes.FindStyle("Day:title"));
    EXPECT_TRUE(themes.FindStyle(":title"));
    EXPECT_FALSE(themes.FindStyle("Dusk:title"));
    EXPECT_FALSE(sdk::ApplyStyle(title, "wrong"));
    themes.SetCurrentTheme("Dusk");
    EXPECT_EQ(themes.CurrentTheme(), "Night");
    EXPECT_EQ(player.Errors().size(), 2u);
}

TEST_F(ThemeTest, ThemeSetsCardColorsAndFonts)
{
    Begin(R"({"current": "Day", "themes": {"Day": {}, "Night": {
        "styles": {"tile_s2": {"color": "#FF0000"}},
        "fontFamily": {"weightVariants": [{"fontWeight": "W700", "font": "Noto Sans Mono"}]}}}})");
    KivoTheme::Instance().SetCurrentTheme("Night");
    player.Tap("btn_setting");
    player.Wait(0.5f);
    EXPECT_EQ(Scene::Root().Child("btn_contact_us")->Parent()->color, (Color{1, 0, 0}));
    EXPECT_EQ(Scene::Root().Child("btn_contact_us/texts/txt_title")->font.family, "Noto Sans Mono");

    Ref<Node> label = Scene::Root().Add("label");
    label->Add<sdk::FontFamilyAdapter>()->SetCustomFontFamily({"", false, {{FontWeight::W400, "Quicksand"}}});
    EXPECT_EQ(label->font.family, "Quicksand");
}

TEST_F(ThemeTest, SettingsHaveTheColorsOfTheKitIfTheThemeHasNone)
{
    for (const char* file : {R"({"current": "Day", "themes": {"Day": {}}})", "{", R"({"current": "Dusk"})"})
    {
        Begin(file);
        player.Tap("btn_setting");
        player.Wait(0.5f);
        EXPECT_EQ(Scene::Root().Child("btn_sound/texts/txt_title")->font.color, ParseColor("#153E49"))
            << file;
    }
}

} // namespace
} // namespace game
