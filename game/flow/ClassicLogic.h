#pragma once

#include "framework/core/Names.h"
#include "game/catalogs/Catalogs.h"

// How far the player has come in Classic, and which level he gets next.
namespace game::ClassicLogic
{

struct ClassicStageSelection
{
    std::shared_ptr<const ClassicModeData> data;
    const ClassicLevelData* level = nullptr; // one of these
    std::string poolName;
};

// A stage from 1. First comes a fixed sequence; who has passed it gets levels by how far he came the last time.
// None when there is no level at all, which is logged.
Later<std::optional<ClassicStageSelection>> GetStageData(ENumGameMode mode, int stage);

int ClearedStage(ENumGameMode mode); // the highest
void ProcessClassicDeathStage(ENumGameMode mode, int stage);

// ---- Of the running game
int ProcessStageClear();  // gives the points for it, which the game has by then
void ProcessCareerFail(); // shows how far it has come

// Coins for every stage that it has reached.
int CalculateEndlessReward();
int CalculateEndlessReward(int baseReward, float growthNumber, int passedStage); // for one
bool TryGrantEndlessReward();

} // namespace game::ClassicLogic
