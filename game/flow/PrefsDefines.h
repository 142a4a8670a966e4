#pragma once

// The keys under which the game keeps values in the storage. They never change: players have them.
namespace game::PrefsDefines
{

inline constexpr const char* AutoHintTriggered = "Auto_Hint_Triggered";
inline constexpr const char* Coin = "Coin";
inline constexpr const char* InitialCoinGranted = "Initial_Coin_Granted";
inline constexpr const char* InGameData = "In_Game_Data";
inline constexpr const char* JourneyInGameData = "Journey_In_Game_Data";
inline constexpr const char* GridData = "Grid_Data";
inline constexpr const char* JourneyGridData = "Journey_Grid_Data";
inline constexpr const char* StatisticsBPlay = "Statistics_BPlay";
inline constexpr const char* JourneyLevel = "Journey_Level";

} // namespace game::PrefsDefines
