#pragma once

#include "framework/core/Singleton.h"
#include "game/catalogs/Catalogs.h"
#include "game/flow/GameStyleLogic.h"

namespace game
{

struct ClassicStageSelection
{
    std::shared_ptr<const ClassicModeData> data;
    const ClassicLevelData* level = nullptr; // one of these
    std::string poolName;
};

// How far the player has come in Classic, which level comes next, and what a game of it brings.
class ClassicLogic : public Singleton<ClassicLogic>, public GameStyleLogic
{
public:
    ClassicLogic();

    // A stage from 1. First comes a fixed sequence; after it, how far the last game went decides about the
    // level. None when there is no level at all, which is logged.
    static Later<std::optional<ClassicStageSelection>> GetStageData(ENumGameMode mode, int stage);

    static int ClearedStage(ENumGameMode mode); // the highest
    static void ProcessClassicDeathStage(ENumGameMode mode, int stage);

    // Coins for every stage that the running game has reached.
    static int CalculateEndlessReward();
    static int CalculateEndlessReward(int baseReward, float growthNumber, int passedStage); // for one

    std::optional<SaveKeys> Keys() const override;
    bool HasMode(ENumGameMode mode) const override;
    ModeTopData* TopData(ENumGameMode mode) const override;
    Later<std::optional<TileGenerator::Stage>> GenerateStage(InGameData game) const override;
    float Announce(const InGameData& game) const override;
    bool ShowUnlock() override; // the Journey
    void ProcessStageClear() override;
    void ProcessCareerOver() override;
    void ProcessCareerLost() override;
    void ProcessCareerFail() override;
};

} // namespace game
