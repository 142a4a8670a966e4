#include "game/screens/journey/LevelLook.h"

#include "game/flow/player/RemoteConfigManager.h"
#include "game/screens/common/LocalizationUtil.h"

namespace game
{

std::string LevelLook::NameOf(ENumGameMode difficulty)
{
    return difficulty == ENumGameMode::Hard        ? "hard"
           : difficulty == ENumGameMode::SuperHard ? "superhard"
                                                   : "normal";
}

Ref<Node> LevelLook::Choose(Ref<Node> choice, ENumGameMode difficulty)
{
    Ref<Node> chosen = choice->Child(NameOf(difficulty));
    for (const Ref<Node>& look : choice->Children())
        look->Show(look == chosen);
    return chosen;
}

std::string LevelLook::RewardFactorOf(ENumGameMode difficulty)
{
    const RemoteEconomyConfig& economy = RemoteConfigManager::Instance().economy;
    float factor = difficulty == ENumGameMode::Hard        ? economy.hard_multiplier
                   : difficulty == ENumGameMode::SuperHard ? economy.super_multiplier
                                                           : 1;
    return LocalizationUtil::Translate("k_symbol_num", "×", factor);
}

} // namespace game
