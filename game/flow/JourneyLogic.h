#pragma once

#include "framework/core/Singleton.h"
#include "game/catalogs/LevelData.h"
#include "game/flow/GameStyleLogic.h"
#include <memory>

namespace game
{

// Rules of the Journey: current level, unlocking, and the results and rewards of levels. The gifts between
// levels are in JourneyModel, the level data in Catalogs.h.
class JourneyLogic : public Singleton<JourneyLogic>, public GameStyleLogic
{
public:
    JourneyLogic();

    static int CurrentStage(); // the level that is played next, from 1
    static void SaveCurrentStage(int stage);
    static int CurrentLevelReplayCount(); // how often the current level was lost or restarted

    // Completes with nullptr if the level can't be loaded; a notice then asks the player to try again later.
    static Future<std::shared_ptr<const JourneyLevelData>> LoadLevel(int stage);

    // ---- Unlocking. The Journey unlocks after a number of cleared Classic stages (remote config) and stays
    // unlocked once that was announced.
    static bool IsJourneyAvailable();
    static int GetLeftCountToUnlock();
    static void UpdateJourneyUnlock();        // counts another cleared Classic stage
    static bool CheckShowUnlock();            // announces the unlocking once; true: the popup was opened
    static void ForceSaveJourneyUnlockShow(); // unlocks it for good, without the popup

    // ---- The Journey page of the menu
    enum class ShowState { Locked, Normal, Last3Level }; // Last3Level: one of the last four levels
    static ShowState GetShowState();

    // The levels shown on the page: `maxCount` from the current one on, near the end the last ones.
    struct StageRange
    {
        int first = 1, last = 1;
    };
    static StageRange GetStageRange(int maxCount);

    // ---- The result of a level. It is saved with the board until the player has claimed or dismissed it,
    // so both are there again after an app restart.
    void ClaimReward(bool hasAdMultiplier); // pays the coins and advances to the next level
    Task ContinueAfterWin(); // starts the next level or, from a configured level on, returns to the menu
    void RetryLevel();
    void GiveUp();

    // ---- The running game
    std::optional<SaveKeys> Keys() const override;
    bool HasMode(ENumGameMode mode) const override;
    Future<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    void PrepareStage(InGameData& game) const override;
    float ShowStageIntro(const InGameData& game) const override;
    bool HasResult() const override;
    bool ShowResult() override;
    bool ShowNewTileIntro() override;
    void ProcessStageClear(InGameData& game) override;
    void ProcessReplay() override;
    void ProcessCareerOver(InGameData& game) override;
    void ProcessCareerLost(InGameData& game) override;
    void ProcessCareerFail(InGameData& game) override;
};

} // namespace game
