#pragma once

#include "game/flow/InGameData.h"

// What the game counts and reports.
namespace game::StatisticsManager
{

// Reports the player's progress when the game starts and whenever it changes.
void Init();
void SetUserProperty(const std::string& key, const std::string& value);
int BPlay(); // stages cleared outside the tutorial
void UpdateBPlay();
void UpdateBLevel();                                  // a stage of Classic was cleared
void UpdateLevelMode(int easy, int normal, int hard); // the highest that was cleared in each mode

// The running game
void LogGameLevelStart(const InGameData& game);
void LogGameLevelEnd(const InGameData& game, EEndPath path);
void LogGameLevelEndSuccess(); // each of the first stages, later some
void LogUserActionContinueGame(const InGameData& game);
void LogUserActionBackToHome(const InGameData& game);
void LogUserActionPropUse(const InGameData& game, const std::string& prop, int count);
void LogUserActionFreeHint(const InGameData& game);
void LogUserActionNewGame(ENumGameStyle style);
void LogUserActionPlayMode(ENumGameStyle style, ENumGameMode mode);
void LogUserActionJourneyRefreshClk(const std::string& stageName, int tilesLeft);
void LogUserActionJourneyRetryClk(const std::string& stageName, int tilesLeft);
void LogLevelRewardClick(const InGameData& game, bool hasAdMultiplier);
void LogHoldCheck(const InGameData& game); // the board is looked at behind a result
void LogUserActionTutorialBegin();
void LogUserActionTutorialStep(int step); // done; the first is 0
void LogUserActionTutorialComplete(long long seconds);

// Offers, in the running game or outside: shown, and what the player does. Clicks are "use", "ads", "watch",
// "close"; ways to play on are "prop", "coin", "ads".
void LogPropImp(const std::string& prop);
void LogPropImpClick(const std::string& click, const std::string& prop);
void LogAdCoinsImp(const std::string& subPath);
void LogAdCoinsClick(const std::string& click);
void LogReviveShow();
void LogReviveClick(const std::string& path);
void LogReviveClose();

// The notice that the Journey is open; the player goes there ("go") or plays on ("close").
void LogJourneyImp();
void LogJourneyClose(const std::string& path);

// The menu and its popups
void LogUserActionSettingClk(const std::string& path); // main, journey, game
void LogUserActionSoundClk(bool isOn);
void LogUserActionMusicClk(bool isOn);
void LogUserActionVibrationClk(bool isOn);
void LogUserActionHowToPlayClk();
void LogUserActionContactUsClk();
void LogUserActionStatisticsClk();
void LogUserActionStatisticsImp();
void LogUserActionStatisticsTabClk(ENumGameMode mode);
void LogUserActionRateImp();
void LogUserActionRateTabClk(int stars, int starsBefore); // 0: never rated before

// Newer levels have come. State is "next" or "playing", mode "journey" or "classic".
void LogUserActionLevelUpdate(const std::string& configVersion, int levelCount, const std::string& state,
                              const std::string& mode);

// Coins and props, in the running game or outside.
void LogEarnVirtualCurrency(const std::string& item, const std::string& path, int value, int balance,
                            const std::string& scene, const std::string& subPath);
void LogSpendVirtualCurrency(const std::string& item, const std::string& path, int value, int balance,
                             const std::string& scene);

} // namespace game::StatisticsManager
