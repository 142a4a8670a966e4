#pragma once

namespace game
{

void RegisterGame(); // lets templates name the game's components
}
