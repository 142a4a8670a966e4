/*
 * Opens the game's screens one after another in each language and lets LayoutChecker look at each
 * on all test devices. Screens is the script: each entry has a name for the faults and a function
 * that brings one state onto the screen, often starting from what the entries before have left
 * open. AllScreens collects the names of all templates that are screens, and the test strikes off
 * each one that was on top, so a screen that the script leaves out fails the test.
 */
#include "FakeAdsSdk.h"
#include "LayoutChecker.h"
#include "ScreenPlayer.h"
#include "TestDevices.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/screens/coins/FreeCoinsView.h"
#include "game/screens/coins/GameBuyItemView.h"
#include "game/screens/coins/JourneyRewardCoinFlyView.h"
#include "game/screens/common/InitLoadingView.h"
#include "game/screens/common/LoadingView.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/debug/DebugView.h"
#include "game/screens/journey/JourneyHardView.h"
#include "game/screens/journey/JourneyItemUnlockView.h"
#include "game/screens/journey/JourneyRewardView.h"
#include "game/screens/journey/JourneyUnlockView.h"
#include "game/screens/journey/LoseMoneyView.h"
#include "game/screens/journey/NewObsUnlockView.h"
#include "game/screens/journey/WellDoneView.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/screens/menu/MainBarView.h"
#include "game/screens/menu/ModeSelectView.h"
#include "game/screens/menu/NotificationRequestView.h"
#include "game/screens/menu/RatingView.h"
#include "game/screens/menu/SettingsView.h"
#include "game/screens/menu/StatisticsView.h"
#include "game/screens/play/CareerView.h"
#include "game/screens/play/ClassicTopScoreView.h"
#include "game/screens/play/JourneySettingView.h"
#include "game/screens/play/ReliveView.h"
#include "game/screens/play/StageResultView.h"

namespace game
{
namespace
{

using PropConfig::PropType;

// Sets the label to the longest of all texts that it may show.
void ShowLongestText(const char* label, const std::vector<const char*>& keys)
{
    Ref<Node> text = Scene::Root().Child(label);
    // The label is emptied first because it also holds the longest text so far; what it showed
    // before would otherwise take part. Length is counted in bytes of the translation, not in
    // drawn width.
    text->text = "";
    for (const char* key : keys)
        if (std::string words = LocalizationUtil::Translate(key); words.size() > text->text.size())
            text->text = words;
}

void ShowNewTileIntro(ScreenPlayer& player, TileType type)
{
    App::UI->Close<NewObsUnlockView>(); // its text is set only when it opens
    // Gives the old one time to go away before the next is opened with its tile.
    player.Wait(0.5f);
    App::UI->OpenAsync<NewObsUnlockView>({.type = type});
}

struct Screen
{
    const char* name;
    // A plain function pointer: the lambdas below can't capture anything, so all state passes
    // through player and the game's singletons.
    void (*open)(ScreenPlayer& player);
};

// The order matters, since entries build on each other. "locked prop", "praise" and "hammer" need
// the game opened before them, the win and loss screens use the journey's game, and the comment
// screens tap stars on what "stars" has opened. A new entry has to go where its surroundings are
// already open, and must leave its own screen on top to be struck off.
const Screen Screens[] = {
    {"loading",
     [](ScreenPlayer& player) {
         App::UI->OpenAsync<LoadingView>();
         player.Wait(0.5f); // until it has faded in
     }},
    {"start",
     [](ScreenPlayer&) {
         App::UI->CloseAll();
         App::UI->OpenAsync<InitLoadingView>();
     }},
    {"game", [](ScreenPlayer& player) { player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard); }},
    {"locked prop",
     [](ScreenPlayer&) {
         App::Event->DispatchEvent(EventDefines::OnUnlockTipsShow, PropConfig::PropType::Hammer);
     }},
    {"praise",
     [](ScreenPlayer&) {
         ShowLongestText("obj_congratulation", {"k_praise_1", "k_praise_2", "k_praise_3", "k_praise_4",
                                                "k_praise_5", "k_praise_6"});
     }},
    {"hammer", [](ScreenPlayer&) { App::Event->DispatchEvent(EventDefines::OnHammerModeChange, true); }},
    {"hint for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hint}); }},
    {"undo for sale", [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Undo}); }},
    {"hammer for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Hammer}); }},
    {"shuffle for sale",
     [](ScreenPlayer&) { App::UI->OpenAsync<GameBuyItemView>({.prop = PropType::Shuffle}); }},
    {"free coins", [](ScreenPlayer&) { App::UI->OpenAsync<FreeCoinsView>(); }},
    {"relive", [](ScreenPlayer&) { App::UI->OpenAsync<ReliveView>(); }},
    {"pause", [](ScreenPlayer&) { App::UI->OpenAsync<JourneySettingView>(); }},
    {"score to beat",
     [](ScreenPlayer&) {
         App::UI->OpenAsync<ClassicTopScoreView>({.type = EModeScoreType::Weekly, .score = 98765});
     }},
    {"result",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard);
         // Begin starts a new game, so the paid coins are set after it and before the view opens.
         GameLogic::Instance().InGameData->PaidCoins = 1234;
         App::UI->OpenAsync<CareerResultView>();
     }},
    {"record",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard);
         GameLogic::Instance().AddScore(98765);
         GameLogic::Instance().InGameData->PaidCoins = 1234;
         App::UI->OpenAsync<CareerArchievementView>();
         // The view has to be there and to have set its title before that is replaced by the
         // longest one.
         player.Wait(0.3f);
         ShowLongestText("txt_score_title", {"k_top_daily_title", "k_top_weekly_title", "k_top_monthly_title",
                                             "k_top_yearly_title", "k_top_all_time_title"});
     }},
    {"game after a record",
     [](ScreenPlayer& player) { player.Begin(ENumGameStyle::Classic, ENumGameMode::Hard); }},
    {"stage clear",
     [](ScreenPlayer& player) {
         player.Begin(ENumGameStyle::Classic);
         // The label is looked up in the scene, so the new game's screen must already be there.
         App::UI->OpenAsync<StageResultView>({.score = 1234, .label = Scene::Root().Child("txt_stage")});
     }},
    {"game of the journey",
     [](ScreenPlayer& player) {
         App::UI->CloseAll();
         player.Begin(ENumGameStyle::Journey);
     }},
    {"pause on the journey", [](ScreenPlayer&) { App::UI->OpenAsync<JourneySettingView>(); }},
    {"level begins",
     [](ScreenPlayer&) { App::UI->OpenAsync<JourneyHardView>({.mode = ENumGameMode::SuperHard}); }},
    {"stone tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::Obstacle); }},
    {"mystery tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::Puzzle); }},
    {"frozen tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::Lock); }},
    {"linked tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::Link); }},
    {"arrow tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::MagicMove); }},
    {"stacked tile", [](ScreenPlayer& player) { ShowNewTileIntro(player, TileType::Layered); }},
    {"level won",
     [](ScreenPlayer&) {
         // The win and loss screens get the journey's game that is still current; no level is
         // played to its end for them.
         App::UI->OpenAsync<WellDoneView>({.game = GameLogic::Instance().InGameData});
         FakeAdsSdk::Install(); // adds the button that doubles the reward
         RemoteConfigManager::Instance().iads->validation = 1000;
     }},
    {"reward for a hard level",
     [](ScreenPlayer& player) {
         App::UI->Close<WellDoneView>(); // would open this screen by itself after a while
         // The view takes its game as an argument, so the current game is made SuperHard before it
         // is passed.
         GameLogic::Instance().InGameData->Mode = ENumGameMode::SuperHard;
         App::UI->OpenAsync<WinMoneyView>({.game = GameLogic::Instance().InGameData});
         player.Wait(1);
     }},
    {"level lost",
     [](ScreenPlayer&) { App::UI->OpenAsync<LoseMoneyView>({.game = GameLogic::Instance().InGameData}); }},
    {"tutorial",
     [](ScreenPlayer& player) {
         GuideLogic::Instance().ForceStartGuide(ENumGameStyle::Classic);
         player.Wait(1);
         // Only one step of the tutorial is shown. The longest texts of all five steps are put
         // into its two labels instead of going through them.
         ShowLongestText("txt_guide_1", {"k_guide_beside_tip", "k_guide_apart_tip", "k_guide_drag_tip",
                                         "k_guide_push_tip", "k_guide_last_tip"});
         ShowLongestText("txt_guide_2", {"k_guide_beside_desc", "k_guide_apart_desc", "k_guide_drag_desc",
                                         "k_guide_push_desc", "k_guide_last_desc"});
         Scene::Root().Child("txt_guide_1")->size.x = Scene::Root().Child("txt_guide_2")->size.x = 940;
     }},
    {"menu",
     [](ScreenPlayer&) {
         App::UI->CloseAll();
         App::UI->OpenAsync<MainBarView>();
     }},
    {"locked journey", [](ScreenPlayer& player) { player.Tap("btn_journey"); }},
    {"journey",
     [](ScreenPlayer& player) {
         JourneyLogic::ForceSaveJourneyUnlockShow();
         JourneyLogic::SaveCurrentStage(54); // a hard level
         JourneyModel::SetHasGetRewardLevel(53);
         // Leaving the tab and entering it again makes it show the level saved above.
         player.Tap("btn_classic");
         player.Tap("btn_journey");
     }},
    {"end of the journey",
     [](ScreenPlayer& player) {
         JourneyLogic::SaveCurrentStage(119);
         JourneyModel::SetHasGetRewardLevel(116);
         player.Tap("btn_classic");
         player.Tap("btn_journey");
         player.Wait(3);
         player.Tap("btn_gift_pack");
     }},
    {"open journey", [](ScreenPlayer&) { App::UI->OpenAsync<JourneyUnlockView>(); }},
    {"new prop",
     [](ScreenPlayer&) { App::UI->OpenAsync<JourneyItemUnlockView>({.prop = PropType::Hammer}); }},
    {"modes", [](ScreenPlayer&) { App::UI->OpenAsync<ModeSelectView>(); }},
    {"best scores", [](ScreenPlayer&) { App::UI->OpenAsync<StatisticsView>(); }},
    {"settings", [](ScreenPlayer&) { App::UI->OpenAsync<SettingsView>(); }},
    {"request for notifications", [](ScreenPlayer&) { App::UI->OpenAsync<NotificationRequestView>(); }},
    {"stars", [](ScreenPlayer&) { App::UI->OpenAsync<RatingView>(); }},
    {"comment after two stars", [](ScreenPlayer& player) { player.Tap("node_rating/stars/star_2"); }},
    {"comment after four stars", [](ScreenPlayer& player) { player.Tap("node_low_star/stars/star_4"); }},
    {"thanks for it", [](ScreenPlayer& player) { player.Tap("btn_submit"); }},
    {"code for developers", [](ScreenPlayer&) { App::UI->OpenAsync<DebugView>(); }},
    {"tools for developers", [](ScreenPlayer&) { Scene::Root().Child("obj_pwd_mask")->Hide(); }},
    {"remote configuration", [](ScreenPlayer&) { App::UI->OpenAsync<RemoteConfigDebugView>(); }},
    {"one of its values", [](ScreenPlayer& player) { player.Tap("economy_config/button"); }},
    {"reports", [](ScreenPlayer&) { App::UI->OpenAsync<StatisticsDebugView>(); }},
    {"notice",
     [](ScreenPlayer&) {
         App::UI->OpenAsync<NoticePopView>({.text = LocalizationUtil::Translate("k_journey_level_missing")});
     }},
    {"coins on their way",
     [](ScreenPlayer& player) {
         App::UI->OpenAsync<JourneyRewardCoinFlyView>({.coins = 1234, .from = {0, -300}, .to = {0, 300}});
         player.Wait(0.1f);
         Scene::Root().Child("obj_amount")->Hide(); // rises over the coins
     }},
    {"gift",
     [](ScreenPlayer& player) {
         App::UI->OpenAsync<JourneyRewardView>(
             {.reward = {.hi = 2, .ha = 1, .ud = 1, .coins = 1000}, .giftFrom = {120, 1000}});
         player.Wait(2.5f);
     }},
};

// The names of all templates that are screens.
std::set<std::string> AllScreens()
{
    std::set<std::string> names;
    for (const std::string& path : AllTemplates())
    {
        // Each template is added to the scene only to see whether it carries a UIView, and is
        // removed at once, so that it doesn't lie over the screens to be checked. The node's name
        // is kept and not the path, because the test compares it with the name of the topmost
        // screen.
        Ref<Node> node = Scene::Root().AddTemplate(path);
        if (node->Get<UIView>())
            names.insert(node->name);
        node->Destroy();
    }
    return names;
}

class FitTest : public testing::TestWithParam<const char*>
{
};

TEST_P(FitTest, AllScreensFitOnAllDevices)
{
    ScreenPlayer player;
    player.Wait(0.5f);
    // A large balance, set before the screens open, so that labels showing coins have a long
    // number.
    PlayerData::Instance().CoinData.SetCoin(23456);
    // The language is changed before all screens are closed, so those below are opened anew and
    // get their texts in this language.
    App::Localization->ChangeLanguage(GetParam());
    App::UI->CloseAll();
    LayoutChecker checker;
    std::set<std::string> unchecked = AllScreens();
    for (const Screen& screen : Screens)
    {
        screen.open(player);
        // Lets the screen finish opening; entries that need longer wait by themselves.
        player.Wait(0.5f);
        // The screen stays open while the device changes under it, so this also checks that a
        // layout follows a new size. The short wait lets it do so.
        for (const TestDevice& device : TestDevices)
        {
            device.Use();
            player.Wait(0.05f);
            // The name tells the screen and the device; the language is part of the test's own
            // name.
            checker.Check(Format("{0} on {1}", screen.name, device.name));
        }
        // Only the topmost screen is struck off, whatever else is open below it. Several entries
        // may show the same screen, and erasing a name that is already gone does nothing.
        unchecked.erase(App::UI->GetTopUI()->node.name);
        // Back to one size before the next entry, so that its taps and its opening don't depend on
        // the last device of the list.
        ThisDevice().pixels = {1080, 2340};
        player.Wait(0.05f);
    }
    // ADD_FAILURE doesn't end the test, so one run reports all missing screens.
    for (const std::string& name : unchecked)
        ADD_FAILURE() << name << " is not checked: add it to Screens above";
}

INSTANTIATE_TEST_SUITE_P(Languages, FitTest,
                         testing::Values("en", "ar", "de-DE", "es-ES", "fr-FR", "hi", "ja", "ko", "pt-BR",
                                         "ru", "zh-TW", "zh-HK"),
                         [](const auto& language) {
                             // Test names may hold only letters, digits and underscores, so the
                             // hyphen goes: "pt-BR" runs as "ptBR".
                             std::string name = language.param;
                             std::erase(name, '-');
                             return name;
                         });

} // namespace
} // namespace game
