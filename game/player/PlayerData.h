#pragma once

#include "engine/tasks/Value.h"
#include "framework/core/Singleton.h"
#include "game/player/CoinData.h"
#include "game/player/GameProp.h"
#include "game/player/ModeTopData.h"
#include <array>
#include <map>

namespace game
{

// The player's props, coins and top scores. Reloaded when LocalStorage switches to other data.
class PlayerData : public Singleton<PlayerData>
{
public:
    PlayerData(); // loads the saved data

    GameProp HintProp{PropConfig::PropType::Hint};
    GameProp UndoProp{PropConfig::PropType::Undo};
    GameProp HammerProp{PropConfig::PropType::Hammer};
    GameProp ShuffleProp{PropConfig::PropType::Shuffle};
    game::CoinData CoinData;

    GameProp* GetProp(PropConfig::PropType type); // nullptr for Coin and None
    void RefreshDailyFreeAdToday();
    std::optional<PropConfig::PropType> CheckItemUnlockStatus(); // a prop that was unlocked just now, if any
    static int ClearedStage(ENumGameMode mode);                  // the highest cleared stage of Classic

    ModeTopData* GetModeTopData(ENumGameMode mode); // resets past periods; nullptr: no Classic mode
    void DeleteAllScoreRecordsData();

    int GetDaysSinceFirstInstall() const; // counted in calendar days (UTC)

    // Whether the debug tools of the game and the SDK are enabled.
    Value<bool>& CheatingEnabled() { return _cheatingEnabled; }
    void SetCheatingEnabled(bool isEnabled);

    // Opens the device's mail app with a message to the support team.
    void ContactUs(const std::string& title, const std::string& message) const;

private:
    std::array<GameProp*, 4> Props() { return {&HintProp, &UndoProp, &HammerProp, &ShuffleProp}; }
    void Reload(); // reloads everything from LocalStorage
    void FinishLoading();
    void RetrySaves();

    std::map<ENumGameMode, ModeTopData> _topData; // of each Classic mode
    Value<bool> _cheatingEnabled;
};

} // namespace game
