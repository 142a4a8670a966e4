/*
 * Checks which styles, colors and fonts of a theme end up on the nodes of popups, rows, buttons
 * and bars. A test passes its themes as JSON to Begin, which writes them to a temporary folder,
 * restarts the game with them and clears the errors logged so far; what the test opens or looks up
 * afterwards uses these themes, and the errors it counts are its own. The choice of a font weight
 * needs no theme file and is tested on font families directly.
 */
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "sdk/uikit/dialogs/DialogView.h"
#include "sdk/uikit/rating/RatingController.h"
#include "sdk/uikit/settings/SettingItem.h"
#include "sdk/uikit/theme/KivoTheme.h"
#include "sdk/uikit/widgets/KivoButton.h"
#include "sdk/uikit/widgets/NavigationBar.h"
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
    // W300 and W700 are equally far from W500, so the first of them in the list wins, here light
    // and below bold. The entry none is not picked although its weight matches exactly.
    EXPECT_EQ((sdk::KivoFontFamily{"", false, {none, light, bold}}.GetFontForWeight(FontWeight::W500)->font),
              "light");
    EXPECT_EQ((sdk::KivoFontFamily{"", false, {bold, light}}.GetFontForWeight(FontWeight::W500)->font),
              "bold");
    // With this flag set the nearest weight is not what counts: bold is only 200 away from W900
    // and light 600, but light, the first in the list, is returned.
    EXPECT_EQ((sdk::KivoFontFamily{"", true, {light, bold}}.GetFontForWeight(FontWeight::W900)->font),
              "light");
    EXPECT_FALSE((sdk::KivoFontFamily{"", false, {none}}.GetFontForWeight(FontWeight::W500)));
}

struct ThemeTest : testing::Test
{
    // Restarts with these themes instead of the game's own.
    void Begin(const std::string& themes)
    {
        // The file has to be in place and its folder known to Assets before the restart, or the
        // game would come up with its own themes.
        Files::Write(folder.path + "/Resources/KivoTheme.json", themes);
        Assets::AddFolder(folder.path);
        player.Restart();
        // Called for its effect: the themes are loaded by now at the latest, so messages about
        // them fall before the errors are cleared below.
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
    // A colon usually separates a theme from a style, but a style whose whole name contains one
    // must be found as well.
    EXPECT_TRUE(themes.FindStyle("a:b"));

    themes.SetCurrentTheme("Night");
    EXPECT_EQ(title->font.color, (Color{0, 0, 0})) << "open pages keep their look";
    // A change of the theme doesn't touch nodes that already have their look; the style has to be
    // set again to take the values of Night.
    title->Get<sdk::KivoUIBase>()->SetStyleCode("title");
    EXPECT_EQ(title->font.color, Color());
    // The style of Night names only a color, so the size of 50 set by Day remains.
    EXPECT_EQ(title->font.size, 50);
    EXPECT_TRUE(themes.FindStyle("Day:title"));
    EXPECT_TRUE(themes.FindStyle(":title"));
    EXPECT_FALSE(themes.FindStyle("Dusk:title"));
    EXPECT_FALSE(sdk::ApplyStyle(title, "wrong"));
    themes.SetCurrentTheme("Dusk");
    EXPECT_EQ(themes.CurrentTheme(), "Night");
    // Three calls fail above, the lookup in Dusk, the style with the unknown field and the change
    // to Dusk, but only two errors are logged, so not each of them reports one.
    EXPECT_EQ(player.Errors().size(), 2u);
}

TEST_F(ThemeTest, ThemeSetsCardColorsAndFonts)
{
    Begin(R"({"current": "Day", "themes": {"Day": {}, "Night": {
        "colors": {"Link": "#0000FF"}, "styles": {"tile_s2": {"color": "#FF0000"}},
        "fontFamily": {"weightVariants": [{"fontWeight": "W700", "font": "Noto Sans Mono"}]}}}})");
    // The game starts with Day, and an open page keeps its look, so the theme has to change before
    // the settings are opened.
    KivoTheme::Instance().SetCurrentTheme("Night");
    player.Tap("btn_setting");
    player.Wait(0.5f);
    // The style belongs to the card that holds the rows, which is the parent of this row.
    EXPECT_EQ(Scene::Root().Child("btn_contact_us")->Parent()->color, (Color{1, 0, 0}));
    EXPECT_EQ(Scene::Root().Child("btn_policy")->font.color, (Color{0, 0, 1}));
    // The family has nothing but W700, so the title gets that font whatever weight it asks for.
    EXPECT_EQ(Scene::Root().Child("btn_contact_us/texts/txt_title")->font.family, "Noto Sans Mono");

    Ref<Node> label = Scene::Root().Add("label");
    label->Add<sdk::FontFamilyAdapter>()->SetCustomFontFamily({"", false, {{FontWeight::W400, "Quicksand"}}});
    EXPECT_EQ(label->font.family, "Quicksand");
}

TEST_F(ThemeTest, ThemesKeepTheirOrder)
{
    // No current theme is named, so the first one of the file is used. The names must keep the
    // order of the file; sorted, they would begin with Forest.
    Begin(R"({"themes": {"Sea": {}, "Forest": {}, "Night": {}}})");
    EXPECT_EQ(KivoTheme::Instance().GetThemeNames(), (std::vector<std::string>{"Sea", "Forest", "Night"}));
    EXPECT_EQ(KivoTheme::Instance().CurrentTheme(), "Sea");
}

TEST_F(ThemeTest, StylesReachThePartsOfPopupsRowsAndBars)
{
    const std::string sprite = "Assets/Kivo/UI/Bundle/Common/icon_ad";
    std::string styles;
    // Gives each of these styles the same sprite, so a single comparison tells whether a part
    // received its style. Each entry ends with a comma, which is valid JSON only because
    // tile_value follows them.
    for (const char* code : {"close_icon", "Default:Primary", "thumb", "heart", "tile_icon", "tile_divider",
                             "navigation_divider"})
        styles += Format(R"("{0}": {"sprite": "{1}"}, )", code, sprite);
    Begin(R"({"current": "Own", "themes": {"Own": {"styles": {)" + styles +
          R"("tile_value": {"font": {"color": "#FF0000"}}}}}})");
    Ref<Node> page = Scene::Root().Add("page");
    sdk::RatingController::Show(page);
    sdk::DialogView::Show({.Parent = page});
    sdk::NavigationBar::Create(page, {{.ID = 1}, {.ID = 2}, {.ID = 3}});
    Ref<Node> row = sdk::AddRow(page, sdk::EntranceSetting{.EntranceValue = "5", .Leading = "white"});
    for (const char* part : {"kivo_rating/btn_close", "kivo_dialog/btn_close", "btn_submit", "btn_ok",
                             "img_thumb", "img_heart", "entrance_setting_item/divider"})
        EXPECT_EQ(page->Child(part)->sprite, sprite) << part;
    EXPECT_EQ(row->Child("txt_value")->font.color, (Color{1, 0, 0}));
    // Three items need two dividers, one between each pair and none at the ends. Children that are
    // hidden don't count.
    std::vector<std::string> shown;
    for (const Ref<Node>& part : page->Child("navigation_bar/items")->Children())
        if (part->Shown())
            shown.push_back(part->name);
    EXPECT_EQ(shown, (std::vector<std::string>{"item_1", "divider", "item_2", "divider", "item_3"}));
}

// Its buttons show only one label, but the style may name all parts of a KivoButton.
TEST_F(ThemeTest, TheRatingPopupTakesTheStyleOfOtherButtons)
{
    Begin(R"({"current": "Own", "themes": {"Own": {"styles": {"Default:Primary": {
        "sprite": "white", "/leading_icon": {"size": [50, 50]}, "/txt_info": {"font": {"color": "#000000"}},
        "/txt_action": {"font": {"color": "#000000"}}}}}}})");
    Ref<Node> page = Scene::Root().Add("page");
    sdk::RatingController::Show(page);
    EXPECT_EQ(page->Child("btn_submit/txt_action")->font.color, (Color{0, 0, 0}));
    // Begin has cleared earlier errors, so a message about a part that the buttons of the popup
    // lack would show up here.
    EXPECT_EQ(player.Errors(), std::vector<std::string>());
}

TEST_F(ThemeTest, AThemeSetsTheSizeOfAButtonsIcon)
{
    // A name with a leading slash addresses a child of the styled node, here the icon inside the
    // button.
    Begin(R"({"current": "Own", "themes": {"Own": {"styles": {
        "Default:Primary": {"/leading_icon": {"size": [50, 50]}}}}}})");
    auto button = sdk::KivoButton::Create(Scene::Root().Add("page"),
                                          {.leadingPath = "Assets/Kivo/UI/Bundle/Common/icon_ad"});
    EXPECT_EQ(button->node.Child("leading_icon")->size, (Vec2{50, 50}));
}

TEST_F(ThemeTest, SettingsHaveTheColorsOfTheKitIfTheThemeHasNone)
{
    // A theme without colors, a file that is not valid JSON, and one that names a theme it doesn't
    // contain: in each case the title must fall back to the color of the kit.
    for (const char* file : {R"({"current": "Day", "themes": {"Day": {}}})", "{", R"({"current": "Dusk"})"})
    {
        // Each round restarts the game, so the settings left open by the last one are gone and the
        // button can be tapped again.
        Begin(file);
        player.Tap("btn_setting");
        player.Wait(0.5f);
        EXPECT_EQ(Scene::Root().Child("btn_sound/texts/txt_title")->font.color, ParseColor("#153E49"))
            << file;
    }
}

} // namespace
} // namespace game
