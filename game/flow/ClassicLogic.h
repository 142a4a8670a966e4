#pragma once

#include "framework/core/Singleton.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/GameStyleLogic.h"

namespace game
{

struct ClassicStageSelection
{
    std::shared_ptr<const ClassicModeData> data;
    const ClassicLevelData* level = nullptr; // points into `data`
    std::string poolName;
};

// Rules of Classic: progress, level selection (difficulty pools) and the coin reward of a game.
class ClassicLogic : public Singleton<ClassicLogic>, public GameStyleLogic
{
public:
    ClassicLogic();

    // Selects a level for `stage` (from 1): first from a fixed sequence, then at random from a difficulty
    // pool that depends on where the last game was lost. std::nullopt (logged): there is no level.
    static Future<std::optional<ClassicStageSelection>> GetStageData(ENumGameMode mode, int stage);

    static void ProcessClassicDeathStage(ENumGameMode mode, int stage);

    // The coin reward of a game: the sum over all stages that it has reached.
    static int CalculateEndlessReward(const InGameData& game);
    static int CalculateEndlessReward(int baseReward, float growthNumber, int passedStage); // of one stage

    std::optional<SaveKeys> Keys() const override;
    bool HasMode(ENumGameMode mode) const override;
    ModeTopData* TopData(ENumGameMode mode) const override;
    Future<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    float ShowStageIntro(const InGameData& game) const override;
    bool ShowUnlock() override; // announces that the Journey is unlocked
    void ProcessStageClear(InGameData& game) override;
    void ProcessCareerOver(InGameData& game) override;
    void ProcessCareerLost(InGameData& game) override;
    void ProcessCareerFail(InGameData& game) override;
};

} // namespace game
