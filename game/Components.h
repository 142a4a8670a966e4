#pragma once

namespace game
{

void RegisterGame(); // registers the game's component classes, so that templates can create them by name
}
