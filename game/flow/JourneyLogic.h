#pragma once

// How far the player has come on the journey.
namespace game::JourneyLogic
{

int CurrentStage(); // the level that is played next, from 1
void SaveCurrentStage(int stage);

} // namespace game::JourneyLogic
