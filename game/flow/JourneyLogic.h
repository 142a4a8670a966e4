#pragma once

// How far the player has come on the journey, and whether it is open to him.
namespace game::JourneyLogic
{

int CurrentStage(); // the level that is played next, from 1
void SaveCurrentStage(int stage);

// It opens after a number of stages in Classic, and stays open.
bool IsJourneyAvailable();
int GetLeftCountToUnlock();
void UpdateJourneyUnlock();        // one more was cleared
void ForceSaveJourneyUnlockShow(); // open for good, as if the player had been told

} // namespace game::JourneyLogic
