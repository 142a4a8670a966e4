/*
 * Gives access to the player's props and best results by type or mode, and applies daily and
 * unlock checks to the four props.
 */
#include "game/flow/PlayerData.h"

#include "framework/App.h"
#include "framework/resources/GameSettingData.h"
#include "framework/utility/MailKit.h"

namespace game
{

// Returns nullptr for types without a prop, such as Coin, so callers have to test the result.
GameProp* PlayerData::GetProp(PropConfig::PropType type)
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        if (prop->PropType() == type)
            return prop;
    return nullptr;
}

void PlayerData::RefreshDailyFreeAdToday()
{
    for (GameProp* prop : {&HintProp, &UndoProp, &HammerProp, &ShuffleProp})
        prop->RefreshDailyFreeAdToday();
}

bool PlayerData::CheckItemUnlockStatus()
{
    // Stops at the first prop that answers true. The later ones aren't asked in that call.
    return HintProp.CheckUnlockShow() || UndoProp.CheckUnlockShow() || HammerProp.CheckUnlockShow() ||
           ShuffleProp.CheckUnlockShow();
}

// Modes other than these three, such as SuperHard, have no top data and give nullptr.
ModeTopData* PlayerData::GetModeTopData(ENumGameMode mode)
{
    return mode == ENumGameMode::Easy     ? &_easy
           : mode == ENumGameMode::Normal ? &_normal
           : mode == ENumGameMode::Hard   ? &_hard
                                          : nullptr;
}

void PlayerData::ContactUs(const std::string& title, const std::string& message) const
{
    std::string support = GameSettingData::Setting().GetBuiltInInfo("supportEmail").value_or("");
    App::Mail->SendMailByMailApp({support}, title, message, "Unknown", "Unknown");
}

} // namespace game
