#pragma once

// The keys under which the game keeps values in the storage. They never change: players have them.
namespace game::PrefsDefines
{

// Of each prop: {0} is Hint, Undo, Hammer or Shuffle.
inline constexpr const char* HasProp = "Has_{0}";
inline constexpr const char* FirstAddProp = "First_Add_{0}"; // true until analytics know of the first ones
inline constexpr const char* PropGuideFreeUse = "{0}_Guide_Free_Use";
inline constexpr const char* PropDailyFreeAdDate = "{0}_Daily_Free_Ad_Date"; // 20261222
inline constexpr const char* PropDailyFreeAdLeftCount = "{0}_Daily_Free_Ad_Left_Count";
inline constexpr const char* UnlockProp = "Unlock_{0}"; // the player was told

// Of each mode of Classic: Easy, Normal or Hard.
inline constexpr const char* ClassicClearedStage = "Classic_{0}_Cleared_Stage"; // the highest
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
inline constexpr const char* JourneyLevelReplayCount = "Journey_Level_Replay_Count"; // of that level
inline constexpr const char* JourneyLevelResult = "Journey_Level_Result"; // 1 cleared, 2 lost: not yet taken
inline constexpr const char* JourneyGameplayUnlockTypes = "Journey_Gameplay_Unlock_Types"; // "2,4"
inline constexpr const char* JourneyRewardLevel = "Journey_Reward_Level"; // up to it gifts were given
inline constexpr const char* JourneyRewardCoinFlyAmount = "Journey_Reward_Coin_Fly_Amount";
inline constexpr const char* JourneyUnlockLevelNum = "Journey_Unlock_Level_Num"; // stages cleared towards it
inline constexpr const char* JourneyUnlockShow = "Journey_Unlock_Show";          // the player was told
inline constexpr const char* GuideCompleted = "Guide_Completed";
inline constexpr const char* HintUnlockDisabled = "Hint_Unlock_Disabled"; // whether it is there counts
inline constexpr const char* FixJourneyUnlockDisabled = "Fix_Journey_Unlock_Disabled"; // like that one
inline constexpr const char* VibrationStatus = "Vibration_Status";
inline constexpr const char* RegionCode = "Region_Code";
inline constexpr const char* InterstitialAdShowTimes = "Interstitial_Ad_Show_Times";
inline constexpr const char* DebugShowAds = "Debug_ShowAds";
inline constexpr const char* CheatStatus = "Cheat_Status";
inline constexpr const char* RatingStarNum = "Rating_Star_Num"; // 0: never rated
inline constexpr const char* RatingShowTimes = "Rating_Show_Times";
inline constexpr const char* RatingShowBPlay = "Rating_Show_BPlay";      // stages cleared by then
inline constexpr const char* RatingInAppFinish = "Rating_In_App_Finish"; // the store has asked, too
inline constexpr const char* NotificationPermissionDenied = "Notification_Permission_Denied";
inline constexpr const char* NotificationFirstPermissionRequested = "Notification_First_Permission_Requested";
inline constexpr const char* NotificationSecondPermissionRequested =
    "Notification_Second_Permission_Requested";
inline constexpr const char* NotificationFirstRequestPlayCount = "Notification_First_Request_Play_Count";

// Times are Unix seconds, as text.
inline constexpr const char* FirstInstallTimestamp = "First_Install_Timestamp";
inline constexpr const char* JourneyUnlockShowTimestamp = "Journey_Unlock_Show_Timestamp";
inline constexpr const char* JourneyUnlockBplay = "Journey_Unlock_BPlay"; // stages cleared by then
inline constexpr const char* InterstitialAdLastShowTimestamp = "Interstitial_Ad_Last_Show_Timestamp";
inline constexpr const char* RewardedAdLastShowTimestamp = "Rewarded_Ad_Last_Show_Timestamp";
inline constexpr const char* RatingLastShowTimestamp = "Rating_Last_Show_Timestamp";
inline constexpr const char* NotificationPermissionRequestTimestamp =
    "Notification_Permission_Request_Timestamp";

} // namespace game::PrefsDefines
