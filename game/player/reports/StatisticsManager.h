#pragma once

#include "game/player/InGameData.h"

// Counts the player's progress and sends analytics events.
namespace game::StatisticsManager
{

// Sends the player's progress as user properties. The Update functions send each change.
void Init();
void SetUserProperty(const std::string& key, const std::string& value);
int BPlay(); // stages cleared outside the tutorial
void UpdateBPlay();
void UpdateBLevel();                                  // a stage of Classic was cleared
void UpdateLevelMode(int easy, int normal, int hard); // the highest cleared stage of each mode

// The running game
void LogGameLevelStart(const InGameData& game);
void LogGameLevelEnd(const InGameData& game, EEndPath path);
void LogGameLevelEndSuccess(); // for each stage up to 20, then for every fifth up to 50
void LogUserActionContinueGame(const InGameData& game);
void LogUserActionBackToHome(const InGameData& game);
void LogUserActionPropUse(const InGameData& game, const std::string& prop, int count);
void LogUserActionFreeHint(const InGameData& game);
void LogUserActionNewGame(ENumGameStyle style);
void LogUserActionPlayMode(ENumGameStyle style, ENumGameMode mode);
void LogUserActionJourneyRefreshClk(const std::string& stageName, int tilesLeft);
void LogUserActionJourneyRetryClk(const std::string& stageName, int tilesLeft);
void LogLevelRewardClick(const InGameData& game, bool hasAdMultiplier);
void LogHoldCheck(const InGameData& game); // a result screen was held down to see the board
void LogUserActionTutorialBegin();
void LogUserActionTutorialStep(int step); // a completed step, from 0
void LogUserActionTutorialComplete(long long seconds);

// Offers of props, coins and revives: when they are shown, and what the player chooses. `click` is "use",
// "ads", "watch" or "close"; the `path` of a revive is "prop", "coin" or "ads".
void LogPropImp(const std::string& prop);
void LogPropImpClick(const std::string& click, const std::string& prop);
void LogAdCoinsImp(const std::string& subPath);
void LogAdCoinsClick(const std::string& click);
void LogReviveShow();
void LogReviveClick(const std::string& path);
void LogReviveClose();

// The popup that announces the Journey. `path` is "go" (the player opens it) or "close".
void LogJourneyImp();
void LogJourneyClose(const std::string& path);

// The menu and its popups
void LogUserActionSettingClk(const std::string& path); // from "main", "journey" or "game"
void LogUserActionSoundClk(bool isOn);
void LogUserActionMusicClk(bool isOn);
void LogUserActionVibrationClk(bool isOn);
void LogUserActionHowToPlayClk();
void LogUserActionContactUsClk();
void LogUserActionStatisticsClk();
void LogUserActionStatisticsImp();
void LogUserActionStatisticsTabClk(ENumGameMode mode);
void LogUserActionRateImp();
void LogUserActionRateTabClk(int stars, int starsBefore); // starsBefore 0: never rated

// Newer levels were fetched. `state` is "next" or "playing", `mode` is "journey" or "classic".
void LogUserActionLevelUpdate(const std::string& configVersion, int levelCount, const std::string& state,
                              const std::string& mode);

// Coins and props that the player gets or spends, in a game or outside.
void LogEarnVirtualCurrency(const std::string& item, const std::string& path, int value, int balance,
                            const std::string& scene, const std::string& subPath);
void LogSpendVirtualCurrency(const std::string& item, const std::string& path, int value, int balance,
                             const std::string& scene);

} // namespace game::StatisticsManager
