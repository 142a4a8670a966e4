#pragma once

// The game's keys in LocalStorage. They must never change: existing players have data under them.
namespace game::PrefsDefines
{

// One key per prop: {0} is Hint, Undo, Hammer or Shuffle.
inline constexpr const char* HasProp = "Has_{0}";
inline constexpr const char* FirstAddProp = "First_Add_{0}"; // true until the initial count is reported
inline constexpr const char* PropGuideFreeUse = "{0}_Guide_Free_Use";
inline constexpr const char* PropDailyFreeAdDate = "{0}_Daily_Free_Ad_Date"; // a number: 20261222
inline constexpr const char* PropDailyFreeAdLeftCount = "{0}_Daily_Free_Ad_Left_Count";
inline constexpr const char* UnlockProp = "Unlock_{0}"; // the unlock was announced

// One key per Classic mode: {0} is Easy, Normal or Hard.
inline constexpr const char* ClassicClearedStage = "Classic_{0}_Cleared_Stage"; // the highest one
inline constexpr const char* ClassicLastDeathStage = "Classic_{0}_Last_Death_Stage";

inline constexpr const char* AutoHintTriggered = "Auto_Hint_Triggered";
inline constexpr const char* Coin = "Coin";
inline constexpr const char* InitialCoinGranted = "Initial_Coin_Granted";
inline constexpr const char* InGameData = "In_Game_Data";
inline constexpr const char* JourneyInGameData = "Journey_In_Game_Data";
inline constexpr const char* GridData = "Grid_Data";
inline constexpr const char* JourneyGridData = "Journey_Grid_Data";
inline constexpr const char* StatisticsBlevel = "Statistics_Blevel";
inline constexpr const char* StatisticsLevelMode = "Statistics_LevelMode";
inline constexpr const char* StatisticsBPlay = "Statistics_BPlay";
inline constexpr const char* JourneyLevel = "Journey_Level";
inline constexpr const char* JourneyLevelReplayCount = "Journey_Level_Replay_Count"; // of JourneyLevel
inline constexpr const char* JourneyLevelResult = "Journey_Level_Result"; // pending: 1 cleared, 2 lost
inline constexpr const char* JourneyGameplayUnlockTypes = "Journey_Gameplay_Unlock_Types"; // such as "2,4"
inline constexpr const char* JourneyRewardLevel = "Journey_Reward_Level"; // gifts received up to this level
inline constexpr const char* JourneyRewardCoinFlyAmount = "Journey_Reward_Coin_Fly_Amount";
inline constexpr const char* JourneyUnlockLevelNum = "Journey_Unlock_Level_Num"; // Classic stages cleared
inline constexpr const char* JourneyUnlockShow = "Journey_Unlock_Show";          // the unlock was announced
inline constexpr const char* GuideCompleted = "Guide_Completed";
inline constexpr const char* HintUnlockDisabled = "Hint_Unlock_Disabled"; // a marker: its value is not used
inline constexpr const char* FixJourneyUnlockDisabled = "Fix_Journey_Unlock_Disabled"; // a marker, too
inline constexpr const char* VibrationStatus = "Vibration_Status";
inline constexpr const char* RegionCode = "Region_Code";
inline constexpr const char* InterstitialAdShowTimes = "Interstitial_Ad_Show_Times";
inline constexpr const char* DebugShowAds = "Debug_ShowAds";
inline constexpr const char* CheatStatus = "Cheat_Status";
inline constexpr const char* RatingStarNum = "Rating_Star_Num"; // 0: never rated
inline constexpr const char* RatingShowTimes = "Rating_Show_Times";
inline constexpr const char* RatingShowBPlay = "Rating_Show_BPlay";      // cleared stages at the last popup
inline constexpr const char* RatingInAppFinish = "Rating_In_App_Finish"; // store review dialog was shown
inline constexpr const char* NotificationPermissionDenied = "Notification_Permission_Denied";
inline constexpr const char* NotificationFirstPermissionRequested = "Notification_First_Permission_Requested";
inline constexpr const char* NotificationSecondPermissionRequested =
    "Notification_Second_Permission_Requested";
inline constexpr const char* NotificationFirstRequestPlayCount = "Notification_First_Request_Play_Count";

// Timestamps are Unix seconds, stored as text.
inline constexpr const char* FirstInstallTimestamp = "First_Install_Timestamp";
inline constexpr const char* JourneyUnlockShowTimestamp = "Journey_Unlock_Show_Timestamp";
inline constexpr const char* JourneyUnlockBplay = "Journey_Unlock_BPlay"; // see MarkStageAfterUnlock
inline constexpr const char* InterstitialAdLastShowTimestamp = "Interstitial_Ad_Last_Show_Timestamp";
inline constexpr const char* RewardedAdLastShowTimestamp = "Rewarded_Ad_Last_Show_Timestamp";
inline constexpr const char* RatingLastShowTimestamp = "Rating_Last_Show_Timestamp";
inline constexpr const char* NotificationPermissionRequestTimestamp =
    "Notification_Permission_Request_Timestamp";

} // namespace game::PrefsDefines
