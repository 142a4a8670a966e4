#pragma once

#include "framework/core/Names.h"
#include "game/flow/GameTypes.h"

// Levels of one difficulty have one colour, from the leaf to the reward. Pictures and nodes that are made for one
// difficulty are called "normal", "hard" or "superhard".
namespace game::LevelLook
{

std::string NameOf(ENumGameMode difficulty);

// Of the children of `choice`, which are called so, shows the one for this difficulty, and gives it.
Ref<Node> Choose(Ref<Node> choice, ENumGameMode difficulty);

// How much more than a normal one it pays, as in "×3".
std::string RewardFactorOf(ENumGameMode difficulty);

} // namespace game::LevelLook
