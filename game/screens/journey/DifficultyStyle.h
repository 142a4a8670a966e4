#pragma once

#include "framework/core/UsingEngine.h"
#include "game/player/GameTypes.h"

// Everything that shows a level has the color of its difficulty. Sprites and nodes for one difficulty are
// named "normal", "hard" or "superhard".
namespace game::DifficultyStyle
{

std::string NameOf(ENumGameMode difficulty);

// Shows the child of `parent` that is named after the difficulty, hides the others, and returns it.
Ref<Node> ShowChildFor(Ref<Node> parent, ENumGameMode difficulty);

// The reward factor compared to a normal level, as text: "×3".
std::string RewardFactorOf(ENumGameMode difficulty);

} // namespace game::DifficultyStyle
