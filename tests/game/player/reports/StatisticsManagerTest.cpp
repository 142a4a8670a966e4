/*
 * Compares the logged text of analytics events with the exact parameters. The log listener keeps
 * only the latest text, so each check has to follow its event directly.
 */
#include "game/player/reports/StatisticsManager.h"
#include "GamePlayer.h"
#include "engine/host/Log.h"
#include "game/flow/GameLogic.h"

namespace game
{
namespace
{

// Analytics depends on the exact names and values of these events.
TEST(StatisticsManagerTest, EventsHaveTheExpectedParameters)
{
    GamePlayer player;
    std::string logged;
    auto listening = Log::AddListener([&](Log::Kind, std::string_view text) { logged = text; });

    // No game is set yet, hence no_start and stage 0. Parameters without a value are still
    // written.
    StatisticsManager::LogEarnVirtualCurrency("coin", "initial", 400, 425, "GameSceneView", "");
    EXPECT_EQ(logged, "earn_virtual_currency: virtual_currency_name=coin, item_category=initial, "
                      "level_name=no_start, value=400, balance=425, stage=0, level_id=, item_name=, "
                      "scene=GameSceneView");

    InGameData game{.GameStyle = ENumGameStyle::Journey,
                    .Mode = ENumGameMode::SuperHard,
                    .Stage = 40,
                    .Score = 90,
                    .StageName = "pond",
                    .PreStageScore = 30,
                    .DurationSeconds = 70,
                    .OnceDurationSeconds = 20};
    // Seconds are logged as milliseconds: OnceDurationSeconds gives duration=20000 and
    // DurationSeconds level_duration=70000. The score is the 30 of PreStageScore, while
    // total_score is the 90 of Score.
    StatisticsManager::LogGameLevelEnd(game, EEndPath::Fail);
    EXPECT_EQ(logged,
              "level_end: level=40, level_name=journey_superhard_40, item_category=journey, "
              "result=fail, duration=20000, level_duration=70000, revive=0, score=30, total_score=90, "
              "item_id=pond, diff_pool=, cfg_ver=");

    // Currency events get no game as an argument and take the level name from this shared one.
    GameLogic::Instance().InGameData = std::make_shared<InGameData>(game);
    StatisticsManager::LogSpendVirtualCurrency("hint", "level", 1, 2, "GameSceneView");
    EXPECT_NE(logged.find("level_name=journey_superhard_40"), std::string::npos) << logged;
}

} // namespace
} // namespace game
