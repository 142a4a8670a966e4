#pragma once

#include "engine/core/Value.h"
#include "framework/core/Singleton.h"
#include "game/flow/player/CoinData.h"
#include "game/flow/player/GameProp.h"
#include "game/flow/player/ModeTopData.h"

namespace game
{

// The player's props, coins and bests.
class PlayerData : public Singleton<PlayerData>
{
public:
    PlayerData(); // as the player left it

    GameProp HintProp{PropConfig::PropType::Hint};
    GameProp UndoProp{PropConfig::PropType::Undo};
    GameProp HammerProp{PropConfig::PropType::Hammer};
    GameProp ShuffleProp{PropConfig::PropType::Shuffle};
    game::CoinData CoinData;

    GameProp* GetProp(PropConfig::PropType type); // none for coins
    void RefreshDailyFreeAdToday();
    bool CheckItemUnlockStatus(); // true: one was unlocked, and the player is told

    ModeTopData* GetModeTopData(ENumGameMode mode); // as of today; none: it isn't one of Classic
    void DeleteAllScoreRecordsData();

    int GetDaysSinceFirstInstall() const; // by the date in UTC

    // Whether the way to the developers' tools is open, those of the game and the SDK's.
    Value<bool>& CheatingEnabled() { return _cheatingEnabled; }
    void SetCheatingEnabled(bool isEnabled);

    // Writes to the support team, in the phone's mail application.
    void ContactUs(const std::string& title, const std::string& message) const;

private:
    void ReadAnew(); // of the player who is there now
    void Complete();

    ModeTopData _easy, _normal, _hard;
    Value<bool> _cheatingEnabled;
};

} // namespace game
