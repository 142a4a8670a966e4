/*
 * Turns a difficulty into the node name and the reward text that belong to it.
 */
#include "game/screens/journey/LevelLook.h"

#include "game/flow/player/CoinLogic.h"
#include "game/screens/common/LocalizationUtil.h"

namespace game
{

std::string LevelLook::NameOf(ENumGameMode difficulty)
{
    // Every mode other than Hard and SuperHard counts as normal.
    return difficulty == ENumGameMode::Hard        ? "hard"
           : difficulty == ENumGameMode::SuperHard ? "superhard"
                                                   : "normal";
}

Ref<Node> LevelLook::Choose(Ref<Node> choice, ENumGameMode difficulty)
{
    // The names from NameOf must match the child nodes exactly. Siblings are hidden, so Choose can
    // be called again for another difficulty.
    Ref<Node> chosen = choice->Child(NameOf(difficulty));
    for (const Ref<Node>& look : choice->Children())
        look->Show(look == chosen);
    return chosen;
}

std::string LevelLook::RewardFactorOf(ENumGameMode difficulty)
{
    return LocalizationUtil::Translate("k_symbol_num", "×", CoinLogic::GetRewardFactor(difficulty));
}

} // namespace game
