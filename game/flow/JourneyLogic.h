#pragma once

#include "framework/core/Singleton.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameStyleLogic.h"
#include <memory>

namespace game
{

// How far the player has come on the Journey, and whether it is open. The gifts on the way are in
// JourneyModel, the levels in Catalogs.h.
class JourneyLogic : public Singleton<JourneyLogic>, public GameStyleLogic
{
public:
    JourneyLogic();

    static int CurrentStage(); // the level that is played next, from 1
    static void SaveCurrentStage(int stage);
    static int CurrentLevelReplayCount(); // how often it was lost or begun anew

    // None: it can't be had now, and the player is told to try again.
    static Later<std::shared_ptr<const JourneyLevelData>> LoadLevel(int stage);

    // ---- It opens after a number of stages in Classic, and stays open.
    static bool IsJourneyAvailable();
    static int GetLeftCountToUnlock();
    static void UpdateJourneyUnlock();        // one more was cleared
    static bool CheckShowUnlock();            // true: it has just opened, and the player is told
    static void ForceSaveJourneyUnlockShow(); // open for good, as if the player had been told

    // ---- The page
    enum class ShowState { Locked, Normal, Last3Level }; // Last3Level: more levels are to come after them
    static ShowState GetShowState();

    // The levels that the page shows: `maxCount` of them from the current one on, at the end of the way the
    // last ones.
    struct StageRange
    {
        int first = 1, last = 1;
    };
    static StageRange GetStageRange(int maxCount);

    // ---- The result of a level. It is kept until the player has taken it, together with the board, so
    // that both are there again when the program ends meanwhile.
    void ClaimReward(bool hasAdMultiplier); // of a cleared level. From now on the next one is played
    Task GoOn();                            // to the next level; after the first few back to the page
    void TryAgain();
    void GiveUp();

    // ---- The running game
    std::optional<SaveKeys> Keys() const override;
    bool HasMode(ENumGameMode mode) const override;
    Later<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    void PrepareStage(InGameData& game) const override;
    float Announce(const InGameData& game) const override;
    bool HasResult() const override;
    bool ShowResult() override;
    bool ShowNews() override; // `CheckGameplayUnlockStatus`
    void ProcessStageClear() override;
    void ProcessReplay() override;
    void ProcessCareerOver() override;
    void ProcessCareerLost() override;
    void ProcessCareerFail() override;
};

} // namespace game
