/*
 * Turns what happens in the game into named analytics events and keeps a few progress counters in
 * local storage. Events go through LogEvent, which writes them to the log, the in-app records and
 * the analytics SDK; user properties go through SetUserProperty, which skips the log. Small
 * converters turn enums into the fixed words that the events carry. Functions that need a game but
 * aren't given one ask InGameData::Running(), and send placeholders such as "no_start" if there is
 * none. The Update functions store a value first, and then report what they read back from
 * storage.
 */
#include "game/player/reports/StatisticsManager.h"

#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/core/LogKit.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/player/PrefsDefines.h"
#include "game/player/reports/StatisticsRecords.h"
#include "sdk/core/analytics/KivoAnalytics.h"

namespace game
{

using sdk::KivoAnalytics;

// The joined text is only for the log and the records; the SDK gets the parameters with their
// types. A stage of 3 and a play count of 2 become "level=3, play_count=2".
static void LogEvent(const std::string& name, const KivoAnalytics::Parameters& parameters)
{
    std::string line;
    for (const auto& [key, value] : parameters)
        line += (line.empty() ? "" : ", ") + key + "=" + value.ToText();
    LogKit::I(name + ": " + line);
    // An event without parameters would leave this part of the record blank, so it gets a filler
    // text. The log line just ends after the colon.
    StatisticsRecords::Instance().AddEvent(name, line.empty() ? "No Parameters" : line);
    KivoAnalytics::Instance().LogEvent(name, parameters);
}

// Values are text here, so callers convert numbers with ToText first.
void StatisticsManager::SetUserProperty(const std::string& key, const std::string& value)
{
    StatisticsRecords::Instance().AddUserProperty(key, value);
    KivoAnalytics::Instance().SetUserProperty(key, value);
}

// ---- Parameter values

static std::string StyleOf(ENumGameStyle style)
{
    // Classic is called "main" in the events. LogLevelRewardClick and CoinOfferCategory contain
    // the same word as a literal, so a change here must be made there too, or the events no longer
    // agree.
    switch (style)
    {
    case ENumGameStyle::Classic:
        return "main";
    case ENumGameStyle::Journey:
        return "journey";
    case ENumGameStyle::Daily:
        return "daily";
    default:
        return "unknown";
    }
}

static std::string StyleOf(const InGameData& game)
{
    return StyleOf(game.GameStyle);
}

// A mode without a case gives an empty text, not "unknown". ShortLevelOf then starts with the
// underscore, as in "_3".
static std::string ModeOf(ENumGameMode mode)
{
    switch (mode)
    {
    case ENumGameMode::Easy:
        return "easy";
    case ENumGameMode::Normal:
        return "normal";
    case ENumGameMode::Hard:
        return "hard";
    case ENumGameMode::Guide:
        return "guide";
    case ENumGameMode::SuperHard:
        return "superhard";
    default:
        return "";
    }
}

static std::string StartOf(const InGameData& game)
{
    switch (game.StartPath)
    {
    case EStartPath::Play:
        // Starting with Play a stage that has been replayed before counts as a retry: ReplayCount
        // 0 gives "play", 1 or more gives "retry".
        return game.ReplayCount > 0 ? "retry" : "play";
    case EStartPath::Continue:
        return "continue";
    case EStartPath::Retry:
        return "retry";
    case EStartPath::Refresh:
        return "refresh";
    }
    // The switch has no default, so a start path without a case ends up here.
    return "unknown";
}

static std::string EndOf(EEndPath path)
{
    switch (path)
    {
    case EEndPath::Success:
        return "success";
    case EEndPath::Fail:
        return "fail";
    case EEndPath::Exit:
        return "exit";
    default:
        return "unknown";
    }
}

// Mode and stage, such as "hard_3", for events that send the style in a parameter of its own or
// not at all.
static std::string ShortLevelOf(const InGameData& game)
{
    return ModeOf(game.Mode) + "_" + ToText(game.Stage);
}
// The full name with the style in front: stage 3 of a hard Journey game is "journey_hard_3".
static std::string LevelOf(const InGameData& game)
{
    return StyleOf(game) + "_" + ShortLevelOf(game);
}

// ---- The player

static void ReportBLevel()
{
    StatisticsManager::SetUserProperty("b_level",
                                       ToText(App::LocalStorage->GetCount(PrefsDefines::StatisticsBlevel)));
}
static void ReportLevelMode()
{
    // Until UpdateLevelMode has stored something, the property is sent as an empty text.
    StatisticsManager::SetUserProperty("level_mode",
                                       App::LocalStorage->GetData(PrefsDefines::StatisticsLevelMode, ""));
}
static void ReportBPlay()
{
    StatisticsManager::SetUserProperty("b_play", ToText(StatisticsManager::BPlay()));
}

// Needs App::LocalStorage to be ready. It only sends the stored values again and changes none of
// them, so a repeated call does no harm to the counters.
void StatisticsManager::Init()
{
    ReportBLevel();
    ReportLevelMode();
    ReportBPlay();
    LogKit::I("StatisticsManager Init...");
}

int StatisticsManager::BPlay()
{
    return App::LocalStorage->GetCount(PrefsDefines::StatisticsBPlay);
}

// Each call adds one, so it must run once per cleared stage. The new count is stored before
// ReportBPlay, which reads it from storage; in the other order the old count would be sent.
void StatisticsManager::UpdateBPlay()
{
    App::LocalStorage->SetData(PrefsDefines::StatisticsBPlay, BPlay() + 1);
    App::LocalStorage->Save();
    ReportBPlay();
}

void StatisticsManager::UpdateBLevel()
{
    int cleared = App::LocalStorage->GetCount(PrefsDefines::StatisticsBlevel);
    App::LocalStorage->SetData(PrefsDefines::StatisticsBlevel, cleared + 1);
    App::LocalStorage->Save();
    ReportBLevel();
}

// The three numbers are stored as one text, "12,5,0" for 12, 5 and 0. It replaces the old text
// completely, so the caller must pass all three even if only one has changed.
void StatisticsManager::UpdateLevelMode(int easy, int normal, int hard)
{
    App::LocalStorage->SetData(PrefsDefines::StatisticsLevelMode, Format("{0},{1},{2}", easy, normal, hard));
    App::LocalStorage->Save();
    ReportLevelMode();
}

// ---- Stages

void StatisticsManager::LogGameLevelStart(const InGameData& game)
{
    // play_count starts at 1: with ReplayCount 0 this is the first try, with 2 it is the third.
    LogEvent("level_start", {{"level", game.Stage},
                             {"level_name", LevelOf(game)},
                             {"item_category", StyleOf(game)},
                             {"start_type", StartOf(game)},
                             {"play_count", game.ReplayCount + 1},
                             {"item_id", game.StageName},
                             {"diff_pool", game.StagePoolName},
                             {"cfg_ver", game.ConfigVersion}});
}

void StatisticsManager::LogGameLevelEnd(const InGameData& game, EEndPath path)
{
    // Both durations are converted from seconds to milliseconds, 95 to 95000, and 1000LL makes the
    // product at least 64 bits wide, so that long times don't overflow an int. `revive` is the
    // plain ReplayCount, one less than the play_count that level_start sends for the same value.
    LogEvent("level_end", {{"level", game.Stage},
                           {"level_name", LevelOf(game)},
                           {"item_category", StyleOf(game)},
                           {"result", EndOf(path)},
                           {"duration", 1000LL * game.OnceDurationSeconds},
                           {"level_duration", 1000LL * game.DurationSeconds},
                           {"revive", game.ReplayCount},
                           {"score", game.PreStageScore},
                           {"total_score", game.Score},
                           {"item_id", game.StageName},
                           {"diff_pool", game.StagePoolName},
                           {"cfg_ver", game.ConfigVersion}});
}

void StatisticsManager::LogGameLevelEndSuccess()
{
    // The count is part of the event name, so the limits keep the number of different names small:
    // 1 to 20, then 25, 30 and so on up to 50. It comes from storage, so UpdateBPlay must run
    // first if the stage just cleared is to be included.
    int count = BPlay();
    if (count <= 20 || (count <= 50 && count % 5 == 0))
        LogEvent("level_end_success_" + ToText(count), {});
}

void StatisticsManager::LogUserActionContinueGame(const InGameData& game)
{
    LogEvent("continue", {{"item_category", ShortLevelOf(game)}});
}

void StatisticsManager::LogUserActionBackToHome(const InGameData& game)
{
    // The parameters have other roles than in level_start: the style is in item_name, and
    // item_category holds the mode and stage.
    LogEvent("back_to_home", {{"item_name", StyleOf(game)}, {"item_category", ShortLevelOf(game)}});
}

// ---- Props, the tutorial, new games

void StatisticsManager::LogUserActionPropUse(const InGameData& game, const std::string& prop, int count)
{
    // The level has no style in its name because item_category already gives it.
    LogEvent("prop_clk", {{"item_category", StyleOf(game)},
                          {"level", ShortLevelOf(game)},
                          {"item_name", prop},
                          {"prop_left", count},
                          {"level_id", game.StageName}});
}

void StatisticsManager::LogUserActionFreeHint(const InGameData& game)
{
    LogEvent("free_hint",
             {{"item_category", StyleOf(game)}, {"level", ShortLevelOf(game)}, {"level_id", game.StageName}});
}

void StatisticsManager::LogUserActionNewGame(ENumGameStyle style)
{
    LogEvent("new_game", {{"item_category", StyleOf(style)}});
}

void StatisticsManager::LogUserActionPlayMode(ENumGameStyle style, ENumGameMode mode)
{
    LogEvent("play_clk", {{"item_name", StyleOf(style)}, {"item_category", ModeOf(mode)}});
}

void StatisticsManager::LogUserActionJourneyRefreshClk(const std::string& stageName, int tilesLeft)
{
    // The number of tiles left is sent as item_category, which is a text in most other events.
    // LogUserActionJourneyRetryClk does the same, so that both can be read alike.
    LogEvent("journey_refresh_clk", {{"item_name", stageName}, {"item_category", tilesLeft}});
}

void StatisticsManager::LogUserActionJourneyRetryClk(const std::string& stageName, int tilesLeft)
{
    LogEvent("journey_retry_clk", {{"item_name", stageName}, {"item_category", tilesLeft}});
}

void StatisticsManager::LogLevelRewardClick(const InGameData& game, bool hasAdMultiplier)
{
    // The category is fixed, so the style of the game shows only in the level name. "multy" marks
    // a reward with the ad multiplier.
    LogEvent("level_reward_clk", {{"item_category", "main"},
                                  {"level", LevelOf(game)},
                                  {"item_name", hasAdMultiplier ? "multy" : "normal"},
                                  {"level_id", game.StageName}});
}

void StatisticsManager::LogHoldCheck(const InGameData& game)
{
    LogEvent("hold_check", {{"item_name", StyleOf(game)}, {"item_category", LevelOf(game)}});
}

void StatisticsManager::LogUserActionTutorialBegin()
{
    LogEvent("tutorial_begin", {{"item_name", 0}}); // the tile style; there is only one
}

void StatisticsManager::LogUserActionTutorialStep(int step)
{
    // Steps count from 0 but event names from 1: step 0 sends "tutorial_1_next_clk".
    LogEvent(Format("tutorial_{0}_next_clk", step + 1), {});
}

void StatisticsManager::LogUserActionTutorialComplete(long long seconds)
{
    // This duration stays in seconds, unlike the milliseconds of level_end.
    LogEvent("tutorial_complete", {{"duration", seconds}});
}

// Offers can also appear outside a game. The level is then "no_start" and the level id empty, so
// the event keeps the same set of parameters.
static void LogOffer(const std::string& event, const std::string& category, const std::string& item)
{
    const auto& game = InGameData::Running();
    LogEvent(event, {{"item_category", category},
                     {"level", game ? LevelOf(*game) : "no_start"},
                     {"item_name", item},
                     {"level_id", game ? game->StageName : ""}});
}

// Only a running Journey game gives "journey"; Daily games and having no game at all count as
// "main".
static std::string CoinOfferCategory()
{
    const auto& game = InGameData::Running();
    return game && game->GameStyle == ENumGameStyle::Journey ? "journey" : "main";
}

void StatisticsManager::LogPropImp(const std::string& prop)
{
    LogOffer("prop_imp", "main", prop);
}
void StatisticsManager::LogPropImpClick(const std::string& click, const std::string& prop)
{
    // The category is the player's choice here, while prop_imp has the fixed "main" in its place.
    // The prop is in item_name both times and links the two events.
    LogOffer("prop_imp_clk", click, prop);
}
void StatisticsManager::LogAdCoinsImp(const std::string& subPath)
{
    LogOffer("ad_coins_imp", CoinOfferCategory(), subPath);
}
void StatisticsManager::LogAdCoinsClick(const std::string& click)
{
    // Here the category stays the same as in ad_coins_imp, and item_name changes from the sub path
    // to the player's choice.
    LogOffer("ad_coins_clk", CoinOfferCategory(), click);
}

void StatisticsManager::LogReviveShow()
{
    const auto& game = InGameData::Running();
    // The level is the bare stage number, not a name as in LogOffer, so 0 stands for no running
    // game.
    LogEvent("revive_show", {{"level", game ? game->Stage : 0}, {"id", game ? game->StageName : ""}});
}
void StatisticsManager::LogReviveClick(const std::string& path)
{
    LogEvent("revive_clk", {{"item_category", path}});
}
void StatisticsManager::LogReviveClose()
{
    LogEvent("revive_close", {});
}

void StatisticsManager::LogJourneyImp()
{
    LogEvent("journey_imp", {});
}
void StatisticsManager::LogJourneyClose(const std::string& path)
{
    LogEvent("journey_close", {{"item_name", path}});
}

// ---- The menu and its popups

static void LogSwitch(const std::string& event, bool isOn)
{
    LogEvent(event, {{"item_name", isOn ? "on" : "off"}});
}

void StatisticsManager::LogUserActionSettingClk(const std::string& path)
{
    LogEvent("setting_clk", {{"item_name", path}});
}

void StatisticsManager::LogUserActionSoundClk(bool isOn)
{
    LogSwitch("sound_clk", isOn);
}

void StatisticsManager::LogUserActionMusicClk(bool isOn)
{
    LogSwitch("music_clk", isOn);
}

void StatisticsManager::LogUserActionVibrationClk(bool isOn)
{
    LogSwitch("vibration_clk", isOn);
}

void StatisticsManager::LogUserActionHowToPlayClk()
{
    LogEvent("how_to_play_clk", {});
}

void StatisticsManager::LogUserActionContactUsClk()
{
    LogEvent("contact_us_clk", {});
}

void StatisticsManager::LogUserActionStatisticsClk()
{
    LogEvent("statistics_clk", {});
}

void StatisticsManager::LogUserActionStatisticsImp()
{
    LogEvent("statistics_imp", {});
}

void StatisticsManager::LogUserActionStatisticsTabClk(ENumGameMode mode)
{
    LogEvent("statistics_tab_clk", {{"item_name", ModeOf(mode)}});
}

// ---- Ratings and level updates

void StatisticsManager::LogUserActionRateImp()
{
    LogEvent("rate_imp", {});
}

void StatisticsManager::LogUserActionRateTabClk(int stars, int starsBefore)
{
    // Compares the new rating with the one before: 3 then 5 stars is "old_low", 5 then 3 is
    // "old_high". An equal rating also counts as "old_high". The test for 0 must come first, or a
    // first rating would be "old_low".
    const char* change = starsBefore == 0 ? "new" : starsBefore < stars ? "old_low" : "old_high";
    LogEvent("rate_now", {{"item_category", stars}, {"item_name", change}});
}

void StatisticsManager::LogUserActionLevelUpdate(const std::string& configVersion, int levelCount,
                                                 const std::string& state, const std::string& mode)
{
    // A negative level count is sent as "0", and a state other than "next" as "playing".
    LogEvent("level_update", {{"item_name", configVersion},
                              {"item_category", ToText(std::max(levelCount, 0))},
                              {"state", state == "next" ? "next" : "playing"},
                              {"mode", mode}});
}

// ---- Coins

static void LogVirtualCurrency(const std::string& event, const std::string& item, const std::string& path,
                               int value, int balance, const std::string& scene, const std::string& subPath)
{
    // Coins and props also change hands outside games, hence the placeholders. The value and
    // balance are sent as the caller gives them; whether it was a gain or an expense is told by
    // the event name.
    const auto& game = InGameData::Running();
    LogEvent(event, {{"virtual_currency_name", item},
                     {"item_category", path},
                     {"level_name", game ? LevelOf(*game) : "no_start"},
                     {"value", value},
                     {"balance", balance},
                     {"stage", game ? game->Stage : 0},
                     {"level_id", game ? game->StageName : ""},
                     {"item_name", subPath},
                     {"scene", scene}});
}

void StatisticsManager::LogEarnVirtualCurrency(const std::string& item, const std::string& path, int value,
                                               int balance, const std::string& scene,
                                               const std::string& subPath)
{
    LogVirtualCurrency("earn_virtual_currency", item, path, value, balance, scene, subPath);
}

void StatisticsManager::LogSpendVirtualCurrency(const std::string& item, const std::string& path, int value,
                                                int balance, const std::string& scene)
{
    // Spending has no sub path, so item_name is empty and both currency events keep the same
    // parameters.
    LogVirtualCurrency("spend_virtual_currency", item, path, value, balance, scene, "");
}

} // namespace game
