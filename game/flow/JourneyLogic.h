#pragma once

#include "framework/core/Singleton.h"
#include "game/flow/GameStyleLogic.h"

namespace game
{

// How far the player has come on the Journey, and whether it is open.
class JourneyLogic : public Singleton<JourneyLogic>, public GameStyleLogic
{
public:
    static int CurrentStage(); // the level that is played next, from 1
    static void SaveCurrentStage(int stage);

    // It opens after a number of stages in Classic, and stays open.
    static bool IsJourneyAvailable();
    static int GetLeftCountToUnlock();
    static void UpdateJourneyUnlock();        // one more was cleared
    static void ForceSaveJourneyUnlockShow(); // open for good, as if the player had been told

    std::optional<SaveKeys> Keys() const override;
    bool HasMode(ENumGameMode mode) const override;
    void ProcessStageClear() override;
    void ProcessCareerOver() override;
    void ProcessCareerFail() override;
};

} // namespace game
