/*
 * Fills a full-screen container with one widget page after another, checks its layout on a list of
 * phones and saves a picture for each. Pages pairs a name with a function that builds the page,
 * and ShowGallery runs through that table: build, wait, check and save per phone, press the
 * buttons, destroy. The tests repeat this in several languages and once with the night assets.
 * Text is mostly given as translation keys, so the chosen language changes the lengths that the
 * layout has to cope with.
 */
#include "GamePlayer.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include "framework/App.h"
#include "framework/adaptation/ReverseRoot.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIButtonClickScaleEffect.h"
#include "framework/ui/UIKit.h"
#include "screens/LayoutChecker.h"
#include "screens/TestDevices.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/uikit/KivoApp.h"
#include "sdk/uikit/dialogs/PopupUtils.h"
#include "sdk/uikit/layout/Flexible.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/settings/SettingBuilder.h"
#include "sdk/uikit/widgets/HighlightMatches.h"
#include "sdk/uikit/widgets/NavigationBar.h"
#include <filesystem>

namespace game
{
namespace
{

// Both end in a slash, so that a picture's name can be appended directly.
const std::string Icons = "Assets/Kivo/UI/Bundle/Setting/",
                  Common = "Assets/QNGame/Bundles/Atlas/UI_common.spriteatlas/";

// A column for widgets, below the notch.
Ref<Node> ColumnIn(Ref<Node> page, float spacing = 40)
{
    Ref<Node> column = page->Add("column");
    column->anchor = {{0, 0}, {1, 1}};
    column->layout = {.kind = Layout::Column, .spacing = spacing};
    return column;
}

// Combines icons, price and summary in different ways, in two styles. The scale effect added to
// each button is also what ShowGallery searches for when it presses buttons, so a button without
// it isn't pressed there.
void ShowButtons(Ref<Node> page)
{
    Ref<Node> column = ColumnIn(page);
    const std::string coin = Common + "icon_coin", ad = "Assets/Kivo/UI/Bundle/Common/icon_ad";
    for (const sdk::KivoButtonProps& props : std::vector<sdk::KivoButtonProps>{
             {.actionKey = "k_continue"},
             {.actionKey = "k_continue", .leadingPath = ad},
             {.actionKey = "k_continue", .infoKey = "150", .trailingPath = coin},
             {.actionKey = "k_free", .leadingPath = ad, .infoKey = "1,240", .trailingPath = coin},
             {.actionKey = "k_continue", .summaryKey = "k_rate_place_holder"},
             {.actionKey = "k_new_game", .styleCode = "Default:Secondary"},
             {.actionKey = "k_new_game", .infoKey = "150", .styleCode = "Default:Secondary"}})
        sdk::KivoButton::Create(column, props)->node.Add<UIButtonClickScaleEffect>();
    // The last button shows the look of a disabled one. As it isn't clickable, ShowGallery doesn't
    // press it either.
    column->Children().back()->clickable = false;
    column->Children().back()->alpha = 0.55f;
}

// Takes the props by value because it sets Parent in its own copy. Callers leave Parent out, as
// the page is not known where the Pages table is written.
void ShowDialog(Ref<Node> page, sdk::DialogProps props)
{
    props.Parent = page;
    sdk::DialogView::Show(props);
}

void ShowSettings(Ref<Node> page)
{
    sdk::KivoSettings& settings = sdk::KivoSettings::Instance();
    // Off, so that the music row shows its off state, for which it has a title of its own. The
    // settings are a singleton, so the value outlives this page.
    settings.Music.Set(false);
    auto rows =
        std::vector<sdk::InseparableSettingItem>{sdk::SwitchSetting{.Name = "sound",
                                                                    .EnabledTitle = "k_set_sound",
                                                                    .EnabledSummary = "k_rate_place_holder",
                                                                    .Leading = Icons + "ic_sound",
                                                                    .SettingData = settings.SoundEffect},
                                                 sdk::SwitchSetting{.Name = "music",
                                                                    .EnabledTitle = "k_set_music",
                                                                    .DisabledTitle = "k_new_game",
                                                                    .SettingData = settings.Music}};
    // One entrance with all its optional parts, one with just a title, and one row that builds its
    // own content.
    auto entrances = std::vector<sdk::InseparableSettingItem>{
        sdk::EntranceSetting{.Name = "full",
                             .Title = "k_set_contact_us",
                             .Summary = "k_rate_place_holder",
                             .EntranceValue = "k_free",
                             .Leading = Icons + "ic_message",
                             .Trailing = Icons + "ic_arrow",
                             .OnTap = [] {}},
        sdk::EntranceSetting{.Name = "bare", .Title = "k_set_how_play"},
        sdk::CustomContainerSetting{.Name = "custom", .OnViewReady = [](Ref<Node> row) {
                                        // The row arrives as a node through the callback, which
                                        // adds the padding and a button to it.
                                        row->layout.padding = {.bottom = 24, .top = 24};
                                        sdk::KivoButton::Create(row, {.actionKey = "k_continue"});
                                    }}};
    sdk::SettingBuilder::Build(page,
                               {.AppBar = {.Title = "k_title_setting", .SubPage = true},
                                .ItemGroupList = {{"k_set_preference", rows}, {"", entrances}},
                                .Version = {{.Policy = "k_set_privacy", .TermsOfService = "k_set_terms"}}});
}

void ShowChoices(Ref<Node> page)
{
    // Static, because the page is still in use after this function has returned. They are created
    // once per process, so a later call finds the values as they were left. The initial 1 selects
    // the first of the three choices below.
    static sdk::SettingData<int> chosen(1);
    static sdk::SettingData<bool> vibrates(true);
    Ref<Node> card = ColumnIn(page)->AddTemplate("Resources/setting/group_setting_item");
    card->size.x = 1000;
    card->Child("title")->Hide();
    // The three items differ in their extras: a leading icon, a summary and a description. That
    // shows how rows of different content line up in one card.
    sdk::AddChoices<int>(
        card->Child("item_container"),
        {.Items = {{.Title = "k_tab_classic", .Value = 1, .Leading = Icons + "ic_music"},
                   {.Title = "k_journey_title", .Value = 2, .Summary = "k_rate_place_holder"},
                   {.Title = "k_set_sound", .Value = 3, .Description = "k_free"}},
         .SettingData = chosen,
         .UseDivider = true});
    // The same function with a bool: a single item whose value equals the data, so it is shown as
    // chosen.
    sdk::AddChoices<bool>(card->Child("item_container"),
                          {.Items = {{.Title = "k_set_vibration", .Value = true}}, .SettingData = vibrates});
}

void ShowBars(Ref<Node> page)
{
    Ref<Node> bar = sdk::KivoAssetManager::CreateGameObject("widgets/app_bar", page);
    // Stretched over the width and attached to the upper edge: the anchors lie at height 1, and so
    // does the pivot, which makes the bar extend downwards from there.
    bar->anchor = {{0, 1}, {1, 1}};
    bar->pivot = {0.5f, 1};
    // The leading action has a callback but no picture of its own, unlike the two actions at the
    // other end.
    bar->Get<sdk::AppBar>()->Init(
        {.Title = "k_statistics",
         .TitleColor = ParseColor("Moon"),
         .LeadingAction = {{[] {}}},
         .Actions = {{[] {}, Common + "btn_settings"}, {[] {}, Common + "btn_statistics"}}});
    const std::string home = "Assets/QNGame/Bundles/Atlas/UI_home.spriteatlas/";
    auto tabs = sdk::NavigationBar::Create(page, {{7, "k_tab_classic", home + "icon_tab_classic"},
                                                  {8, "k_journey_title", home + "icon_tab_journey"},
                                                  {9, "k_title_setting", Common + "icon_gift"}});
    // Selects by the number given to the tab, not by its index: 8 is the second tab. The numbers
    // start at 7 so that a mix-up of the two would show.
    tabs->Selected.Set(8);
}

void ShowTexts(Ref<Node> page)
{
    Ref<Node> column = ColumnIn(page, 28);
    // Captures by reference, which is fine as long as it is called within this function. It
    // returns the line, so that the caller can add a component to it.
    auto add = [&](const std::string& text) {
        Ref<Node> line = column->Add("text");
        line->size = {900, 70};
        line->text = App::Localization->Translate(text);
        return line;
    };
    for (sdk::FontWeight weight :
         {sdk::FontWeight::W300, sdk::FontWeight::W400, sdk::FontWeight::W500, sdk::FontWeight::W700})
        add("k_praise_1")->Add<sdk::FontFamilyAdapter>()->SetFontWeight(weight);
    // The search word differs in case from both places in the text where it occurs.
    add(sdk::HighlightMatches("Level 12, level 13", "LEVEL", "#FFF3C4"));
    // Casts 0 to 5 to the enum, one row per alignment, so a new value needs a higher limit here.
    // Three icons of 100 in a row of 900 leave enough free space to tell the alignments apart.
    for (int alignment = 0; alignment < 6; ++alignment)
    {
        Ref<Node> row = column->Add("row");
        row->size = {900, 110};
        auto flexible = row->Add<sdk::FlexibleRow>();
        flexible->SetMainAxisAlignment(sdk::MainAxisAlignment(alignment));
        for (const char* icon : {"icon_coin", "icon_gift", "icon_star_on"})
        {
            Ref<Node> child = row->Add(icon);
            child->sprite = Common + icon;
            child->size = {100, 100};
        }
    }
}

struct Page
{
    const char* name;
    // A plain function pointer, so a lambda in the table can't capture anything. The paths it uses
    // are constants of the namespace and need no capture.
    void (*fill)(Ref<Node> page);
};

// The names become part of the picture files' names, so they must be unique and valid there. The
// toast ignores its page, as it is shown by the shared popups and not inside the container.
const Page Pages[]{
    {"buttons", ShowButtons},
    {"texts", ShowTexts},
    {"bars", ShowBars},
    {"settings", ShowSettings},
    {"choices", ShowChoices},
    {"alert",
     [](Ref<Node> page) {
         ShowDialog(page, {.Title = "k_no_coins_title",
                           .Summary = "k_no_coins",
                           .Positive = {.actionKey = "k_common_try_again"},
                           .Negative = {.actionKey = "k_new_game"}});
     }},
    {"dialog",
     [](Ref<Node> page) {
         ShowDialog(page, {.Title = "k_journey_reward_title",
                           .SubTitle = "k_free_coins",
                           .Summary = "k_rate_thanks_info",
                           .Illustration = Common + "icon_gift",
                           .Positive = {.actionKey = "k_journey_reward_collect",
                                        .infoKey = "150",
                                        .trailingPath = Common + "icon_coin"}});
     }},
    {"buttons in a row",
     [](Ref<Node> page) {
         ShowDialog(page, {.Title = "k_no_coins_title",
                           .Positive = {.actionKey = "k_common_ok"},
                           .Negative = {.actionKey = "k_free"},
                           .ButtonsInRow = true});
     }},
    {"rating", [](Ref<Node> page) { sdk::RatingController::Show(page, {.TitleText = "k_game_title"}); }},
    {"comment",
     [](Ref<Node> page) {
         sdk::RatingController::Show(page);
         // Calls the handler directly, as if two stars had been chosen. Show has to come first,
         // since the stars are looked up in what it has put on the page. The next entry does the
         // same with five stars, for the other outcome.
         page->Child("node_rating/stars")->Get<sdk::UIRatingStars>()->OnValueChanged(2);
     }},
    {"thanks",
     [](Ref<Node> page) {
         sdk::RatingController::Show(page);
         page->Child("node_rating/stars")->Get<sdk::UIRatingStars>()->OnValueChanged(5);
     }},
    {"toast", [](Ref<Node>) { sdk::PopupUtils::Popups().ShowToast("k_rate_thanks_info", 2); }},
};

// Saves a screenshot of each widget in build/gallery.
void ShowGallery(GamePlayer& player, const std::string& language, const std::string& theme = "")
{
    // Relative to the working directory, so the tests have to be started two levels below the
    // folder that holds build.
    const std::string folder = "../../build/gallery";
    std::filesystem::create_directories(folder);
    // Gives the game time to start before the language changes and its own windows are closed,
    // which would otherwise cover the gallery.
    player.Wait(0.5f);
    App::Localization->ChangeLanguage(language);
    App::UI->CloseAll();
    LayoutChecker checker;
    for (const Page& page : Pages)
    {
        Ref<Node> container = Scene::Root().Add("gallery");
        container->anchor = {{0, 0}, {1, 1}};
        container->Add<ReverseRoot>();
        page.fill(container);
        player.Wait(1);
        // The page is built once and stays while the phones change, so this also tests that the
        // widgets adapt to a new screen, not just that they start out right.
        for (const TestDevice& phone : TestDevices)
        {
            phone.Use();
            player.Wait(0.1f);
            const std::string name = Format("{0} on {1}, {2}{3}", page.name, phone.name, language, theme);
            checker.Check(name, *container);
            // Scales the picture to a height of 900: a screen 2340 pixels high gets a factor of
            // about 0.38.
            SaveImage(folder + "/" + name + ".png", 900 / phone.pixels.y);
        }
        // The presses come after the pictures, because they may change or close what is shown. The
        // list is made before the first press, so a button can be gone or hidden when its turn
        // comes; hence the checks. The last phone is still in use here.
        for (const Ref<UIButtonClickScaleEffect>& button : container->GetAll<UIButtonClickScaleEffect>())
            if (button && button->node.Visible() && button->node.clickable)
            {
                // Kept for the release as well, since the button may change its size or place
                // while it is pressed.
                const Vec2 middle = button->node.ToWorld(button->node.Area().Center());
                Scene::Press(middle);
                player.Wait(0.1f);
                Scene::Release(middle);
                player.Wait(0.1f);
            }
        container->Destroy();
        // Lets the game run on without the container before the next page is built.
        player.Wait(0.1f);
    }
}

// The parameter is the code of a language, which goes to ChangeLanguage and into the names of the
// pictures.
class GalleryTest : public testing::TestWithParam<const char*>
{
};

TEST_P(GalleryTest, ShowsEachWidgetInEachState)
{
    GamePlayer player;
    ShowGallery(player, GetParam());
}

TEST(NightGalleryTest, ADarkThemeReachesEachWidget)
{
    GamePlayer player;
    Assets::AddFolder("night");
    // The folder has to be added before the restart, so that the game starts again with the night
    // assets in place.
    player.Restart();
    // The suffix keeps these pictures from overwriting those of the other test in English.
    ShowGallery(player, "en", ", night");
}

// GoogleTest allows no hyphen in a test's name, so the first two letters have to do: "de-DE"
// becomes "de". Two languages that share these letters would clash.
INSTANTIATE_TEST_SUITE_P(Languages, GalleryTest, testing::Values("en", "ar", "de-DE", "hi", "ja"),
                         [](const auto& language) { return std::string(language.param, 2); });

} // namespace
} // namespace game
