/*
 * Provides the debug actions and decides when they can be reached. A change of CheatingEnabled
 * creates or destroys the debug button, and the button opens or closes DebugView. That view gets
 * its rows from DebugDataArray and asks here whether a code is still needed. The actions work
 * directly on the game's singletons and get the text of their input field, if they have one. An
 * accepted code is kept in the local storage until cheating is turned off.
 */
#include "game/screens/debug/DebugLogic.h"

#include "engine/tasks/Clock.h"
#include "engine/tree/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Texts.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/language/LocalizationKit.h"
#include "framework/resources/GameSettingData.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "framework/utility/FPS.h"
#include "game/board/ConfigManager.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/DEZIroReduvav.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/MainBarLogic.h"
#include "game/flow/RatingManager.h"
#include "game/player/CoinLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/screens/common/NoticePopView.h"
#include "game/screens/debug/DebugView.h"
#include "sdk/debug/KivoDebugger.h"
#include "sdk/debug/OfflineLogUpload.h"
#include "sdk/debug/console/KivoDebugConsole.h"
#include <algorithm>
#include <cctype>

namespace game
{

// ---------------------------------------------------------------- actions

// std::nullopt for empty input. Throws if the text isn't an integer, which is logged.
static std::optional<int> ReadInteger(const std::string& typed)
{
    const std::optional<int> number = ParseNumber<int>(typed);
    // Empty and malformed input both give no number, but only the malformed one is an error.
    if (!typed.empty() && !number)
        throw std::invalid_argument("'" + typed + "' is no whole number");
    return number;
}

// `done` is a format text: {0} becomes the added amount, {1} the count after adding.
static void AddProp(GameProp& prop, const std::string& done)
{
    prop.Add(1, "DebugPanel", "rewards", "");
    LogKit::W(Format(done, 1, prop.Count()));
}

static void AddCoin(const std::string& typed)
{
    // Unlike ReadInteger this doesn't throw: a text that is no number becomes 0 and is refused
    // like a negative amount.
    const int amount = ParseNumber<int>(typed).value_or(0);
    if (amount <= 0)
        LogKit::W("[Debug] Add Coin failed, invalid amount.");
    else if (CoinLogic::TryAddCoin(amount, "DebugPanel", "rewards", ""))
        LogKit::W(Format("[Debug] Added {0} coin. New Coin count: {1}", amount,
                         PlayerData::Instance().CoinData.Coin()));
}

static void ToggleMonitor()
{
    sdk::KivoDebugger& debugger = sdk::KivoDebugger::Instance();
    // Asks the debugger for the current state instead of keeping a copy, which would be wrong once
    // the monitor is closed in another way.
    if (debugger.OnVisibleChanged.Get())
        debugger.CloseAdsMonitor();
    else
        debugger.ShowAdsMonitor();
}

static void ToggleAds()
{
    DEZIroReduvav& ads = DEZIroReduvav::Instance();
    ads.SetOpenAdsFunction(!ads.IsOpenAdsFunction());
}

// Does nothing unless the stage is still being played: it must not end twice.
static void EndStage(void (GameLogic::*end)())
{
    // The panel closes in both cases, even if there is no stage to end.
    App::UI->Close<DebugView>();
    if (GameLogic::Instance().IsGameActive)
        (GameLogic::Instance().*end)();
    else
        LogKit::W("[Debug] There is no running stage.");
}

static void OpenPage(EMainBarMode mode)
{
    MainBarLogic::Instance().ChangeMainMode(mode, true);
}

// Makes the open screens update their levels and locks.
static void RefreshScreens()
{
    // Borrows the event that announces a fetched config. Nothing is fetched here.
    App::Event->DispatchEvent(EventDefines::OnRemoteConfigFetched);
}

static void UnlockJourney()
{
    // The unlock is stored before the page opens and the screens refresh, so that both already
    // find it.
    JourneyLogic::ForceSaveJourneyUnlockShow();
    App::LocalStorage->Save();
    OpenPage(EMainBarMode::Journey);
    RefreshScreens();
    LogKit::I(Format("[Debug] Journey unlocked. available={0}", JourneyLogic::IsJourneyAvailable()));
}

static void JumpToLevel(const std::string& typed)
{
    // A text that is no number leaves the function here with an exception, before anything has
    // changed. Empty input becomes 0, which ends below without a jump.
    const int level = ReadInteger(typed).value_or(0);
    if (GameLogic::Instance().InGameData)
        return void(
            App::UI->OpenAsync<NoticePopView>({.text = "Cannot jump to a level while the game is playing."}));
    if (level <= 0)
        return;
    // The saved game belongs to the old level, so it is deleted before the new level is stored.
    // The refresh comes last, because the screens should read the new level.
    GameLogic::Instance().DeleteGameData(ENumGameStyle::Journey);
    JourneyLogic::SaveCurrentStage(level);
    JourneyLevelCatalogLogic::EnsureLevelDataAsync(level);
    RefreshScreens();
}

static void ChangeTileStyle(const std::string& typed)
{
    // Tests whether there is a number, not its value, so that index 0 can be chosen too.
    if (const std::optional<int> index = ReadInteger(typed))
        ConfigManager::Instance().ChangeTileStyle(*index);
}

// Used as the Input of a row without a button. The row therefore shows the name from the moment
// the panel was filled, and nothing if no game is loaded.
static std::string StageName()
{
    const auto& game = GameLogic::Instance().InGameData;
    return game ? game->StageName : "";
}

// Gives a row an empty input field. Without an Input function the row would have no field at all.
static std::string EmptyInput()
{
    return "";
}

// The returned actions outlive this call. Capturing `player` by reference works because it refers
// to the singleton; a local variable captured that way would dangle.
std::vector<DebugData> DebugLogic::DebugDataArray()
{
    PlayerData& player = PlayerData::Instance();
    return {
        {"Add Hint", "Add",
         [&](auto&) { AddProp(player.HintProp, "[Debug] Added {0} hints. New hint count: {1}"); }},
        {"Delete Current Career Data", "Delete",
         [](auto&) {
             GameLogic::Instance().DeleteGameData(ENumGameStyle::Journey);
             LogKit::W("[Debug] In-game data deleted.");
         }},
        {"Delete Score Record", "Delete",
         [&](auto&) {
             player.DeleteAllScoreRecordsData();
             LogKit::W("[Debug] Score record deleted.");
         }},
        {"Kivo Debug Console", "Open", [](auto&) { ToggleMonitor(); }},
        {"Log Console", "Open", [](auto&) { sdk::KivoDebugConsole::Instance().ShowConsole(); }},
        {"Ads Show", "Open", [](auto&) { ToggleAds(); }},
        {"Complete Stage", "Complete", [](auto&) { EndStage(&GameLogic::DebugProcessStageComplete); }},
        {"End Game", "End", [](auto&) { EndStage(&GameLogic::ProcessCareerOver); }},
        {"Open Rating", "Open",
         [](auto&) {
             LogKit::I("[Debug] ShowRating.");
             RatingManager::Instance().ForceRating();
         }},
        {"Force Fetch Remote Config", "Fetch",
         [](auto&) {
             RemoteConfigManager::Instance().ForceFetchAllRemoteConfigs();
             LogKit::I("[Debug] Force Fetch Remote Config.");
         }},
        {"Show FPS", "Toggle",
         [this](auto&) {
             SetShowDebugFPS(!ShowDebugFPS());
             LogKit::I(Format("[Debug] Show FPS set to: {0}", ShowDebugFPS()));
         }},
        {"Send Log To TQM", "Send", [](auto&) { sdk::OfflineLogUpload::SendLogToTqm(); }},
        {"Journey Unlock Debug", "Unlock", [](auto&) { UnlockJourney(); }},
        {"Journey Open Debug", "Open", [](auto&) { OpenPage(EMainBarMode::Journey); }},
        {"Classic Open Debug", "Open", [](auto&) { OpenPage(EMainBarMode::Classic); }},
        {"Journey Level Debug", "Open", JumpToLevel, EmptyInput},
        {"Show Stage Name", "", {}, StageName},
        {"Add Coin", "Add", AddCoin, EmptyInput},
        {"Add Hammer", "Add",
         [&](auto&) { AddProp(player.HammerProp, "[Debug] Added {0} hammer. New Hammer count: {1}"); }},
        {"Add Undo", "Add",
         [&](auto&) { AddProp(player.UndoProp, "[Debug] Added {0} undo. New Undo count: {1}"); }},
        {"Add Shuffle", "Add",
         [&](auto&) { AddProp(player.ShuffleProp, "[Debug] Added {0} shuffle. New Shuffle count: {1}"); }},
        {"Remote Config Debug", "Open", [](auto&) { App::UI->OpenAsync<RemoteConfigDebugView>(); }},
        {"Change Tile Style", "Change", ChangeTileStyle, EmptyInput},
        {"Statistics Record Data", "Open", [](auto&) { App::UI->OpenAsync<StatisticsDebugView>(); }},
    };
}

void DebugLogic::SetShowDebugFPS(bool value)
{
    // The node itself is the state. Without this check, a repeated true would add a second counter
    // and a repeated false would call Destroy on an empty reference.
    if (value == ShowDebugFPS())
        return;
    if (!value)
        return std::exchange(_fps, {})->Destroy();
    _fps = Scene::Root().Add("FPS");
    _fps->Add<FPS>();
}

// ---------------------------------------------------------------- access

static constexpr auto NoPassword = "Debug_NoPassword"; // "True_2026-05-01": the code was accepted that day

// The access code of this build: six digits. Empty in builds for players, which have no debug tools.
static std::string AccessCode()
{
    const std::string digits = GameSettingData::Setting().GetBuiltInInfo("debugCode").value_or("");
    // std::isdigit is undefined for negative values, hence the unsigned char. A code such as
    // "12345" or "12a456" counts as not set, which turns the debug tools off.
    const bool isSet = digits.size() == 6 &&
                       std::ranges::all_of(digits, [](unsigned char letter) { return std::isdigit(letter); });
    return isSet ? digits : "";
}

DebugLogic::DebugLogic()
{
    // The button needs both the flag and a valid code in the build. Turning the flag off also
    // forgets an accepted code, so that it is asked for again next time.
    PlayerData::Instance().CheatingEnabled().Connect(this, [this](bool isEnabled) {
        ShowButton(isEnabled && !AccessCode().empty());
        if (!isEnabled)
            DeletePasswordModeState();
    });
    LogKit::I("DebugLogic Init...");
}

void DebugLogic::ShowButton(bool isShown)
{
    // Does nothing if the button is already in the wanted state, so there is at most one button,
    // with one listener.
    if (isShown == bool(_button))
        return;
    if (!isShown)
        return std::exchange(_button, {})->Destroy();
    _button = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/DebugButton");
    // An x of 1 for anchors and pivot puts the button at the right edge. The language is only read
    // when the button is created, so a later change doesn't move it.
    if (App::Localization->CurrentIsRTLLanguage()) // DebugView then has its own buttons on the left
        _button->anchor.min.x = _button->anchor.max.x = _button->pivot.x = 1;
    // Looks up the panel on each tap, since it can also be closed by its own close button.
    Utility::UIButton::AddButtonListener(_button, _button, [] {
        if (App::UI->GetUI<DebugView>())
            App::UI->Close<DebugView>();
        else
            App::UI->OpenAsync<DebugView>();
    });
}

// Uses the device's local time, so the hour in the code is the one the tester sees on the device.
static std::string Now(const char* pattern)
{
    return Clock::FormatDate(pattern, Clock::Local(Clock::UnixMs()));
}

bool DebugLogic::CheckCode(const std::string& typed)
{
    const std::string digits = AccessCode();
    // Without digits the check must fail first, or the hour alone would be accepted. The hour has
    // two digits: with "123456", the code at five in the morning is "12345605". Other characters
    // around it don't matter.
    if (digits.empty() || typed.find(digits + Now("%H")) == typed.npos)
    {
        LogKit::E("[DebugView] 密码错误");
        return false;
    }
    App::LocalStorage->SetData(NoPassword, Now("True_%Y-%m-%d"));
    App::LocalStorage->Save();
    return true;
}

bool DebugLogic::CheckNoPasswordMode() const
{
    // Only the start of the stored text counts. The date after it isn't compared, so the
    // acceptance doesn't end with the day.
    return App::LocalStorage->GetData(NoPassword, "").starts_with("True");
}

void DebugLogic::DeletePasswordModeState()
{
    // Avoids writing the storage when no acceptance is stored.
    if (App::LocalStorage->GetData(NoPassword, "").empty())
        return;
    App::LocalStorage->SetData(NoPassword, "");
    App::LocalStorage->Save();
}

} // namespace game
