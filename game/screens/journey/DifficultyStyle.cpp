/*
 * Maps a difficulty to its node name and reward text.
 */
#include "game/screens/journey/DifficultyStyle.h"

#include "game/player/CoinLogic.h"
#include "game/player/LocalizationUtil.h"

namespace game
{

std::string DifficultyStyle::NameOf(ENumGameMode difficulty)
{
    // Modes other than Hard and SuperHard count as normal.
    return difficulty == ENumGameMode::Hard        ? "hard"
           : difficulty == ENumGameMode::SuperHard ? "superhard"
                                                   : "normal";
}

Ref<Node> DifficultyStyle::ShowChildFor(Ref<Node> parent, ENumGameMode difficulty)
{
    Ref<Node> chosen = parent->Child(NameOf(difficulty));
    // Hides every other direct child, so `parent` should hold nothing but the variants for the
    // difficulties.
    for (const Ref<Node>& child : parent->Children())
        child->Show(child == chosen);
    return chosen;
}

std::string DifficultyStyle::RewardFactorOf(ENumGameMode difficulty)
{
    return LocalizationUtil::Translate("k_symbol_num", "×", CoinLogic::GetRewardFactor(difficulty));
}

} // namespace game
