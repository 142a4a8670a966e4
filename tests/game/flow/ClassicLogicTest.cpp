/*
 * Checks the rules of the classic mode by their numbers: the points and coins of a stage, the pool
 * its level comes from, and the win percentage. Where a test needs its own values, it writes them
 * into the shared ConfigManager or LocalStorage before it starts a game or asks for a result.
 * LoseAt and PoolsOf work together, since a lost game decides which pools the next stages draw
 * from.
 */
#include "game/flow/ClassicLogic.h"

#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/board/ConfigManager.h"
#include "game/board/GameManager.h"
#include "game/flow/GameLogic.h"
#include "screens/ScreenPlayer.h"

namespace game
{
namespace
{

using enum ENumGameMode;

struct ClassicLogicTest : testing::Test
{
    ClassicLogicTest() { player.Wait(0.5f); }

    // Sets the stage directly instead of playing up to it. ProcessCareerOver runs while the game
    // is still open, and EndGame closes it afterwards.
    void LoseAt(ENumGameMode mode, int stage)
    {
        player.Begin(ENumGameStyle::Classic, mode);
        logic.InGameData->Stage = stage;
        logic.ProcessCareerOver();
        logic.EndGame(EEndPath::Fail);
    }

    // The initials of the level pools of the first stages, in order.
    std::string PoolsOf(ENumGameMode mode, size_t stages)
    {
        std::string pools;
        while (pools.size() < stages)
        {
            auto chosen = ClassicLogic::GetStageData(mode, int(pools.size()) + 1);
            player.Wait(0.1f);
            const ClassicStageSelection& stage = chosen.Result().value().value();
            const std::map<std::string, const std::vector<ClassicLevelData>*> levels{
                {"seq", &stage.data->seqLevels},
                {"easy", &stage.data->easyPoolLevels},
                {"normal", &stage.data->normalPoolLevels},
                {"hard", &stage.data->hardPoolLevels}};
            const std::vector<ClassicLevelData>& pool = *levels.at(stage.poolName);
            // The chosen level has to point into the pool itself, not to a copy or into another
            // pool.
            EXPECT_TRUE(stage.level >= pool.data() && stage.level < pool.data() + pool.size())
                << "is no level of " << stage.poolName;
            pools += stage.poolName[0];
        }
        return pools;
    }

    ScreenPlayer player;
    GameLogic& logic = GameLogic::Instance();
};

TEST_F(ClassicLogicTest, ClearedStageScoresItsNumberTimesTheMultiplier)
{
    struct Case
    {
        ENumGameMode mode;
        int stage;
        float worth;
        int points;
    };
    // The stage times the multiplier, rounded, is added to the 100: 1 * 2.5 = 2.5 gives 2, 3 * 2.5
    // = 7.5 gives 8, and 5 * 2.5 = 12.5 gives 12. Easy adds the plain stage number.
    for (Case test : {Case{Easy, 1, 1, 1},
                      {Easy, 7, 1, 7},
                      {Normal, 1, 2.5f, 2}, // halves round to even
                      {Normal, 3, 2.5f, 8},
                      {Hard, 5, 2.5f, 12}})
    {
        ConfigManager::Instance().normalModeConfig.modeScoreMultiplier = 2.5f;
        ConfigManager::Instance().hardModeConfig.modeScoreMultiplier = 2.5f;
        player.Begin(ENumGameStyle::Classic, test.mode);
        logic.InGameData->Stage = test.stage;
        logic.AddScore(100);
        logic.ProcessStageClear();
        EXPECT_EQ(logic.InGameData->Score, 100 + test.points);
    }
}

// The first stages come from a fixed sequence. After that, the pool depends on the last lost game.
TEST_F(ClassicLogicTest, LevelPoolDependsOnTheLastLoss)
{
    EXPECT_EQ(PoolsOf(Easy, 3), "sss");
    // With this many cleared stages the fixed sequence is over in these modes, so the cases below
    // see the other pools.
    for (ENumGameMode mode : {Easy, Normal, Hard})
        App::LocalStorage->SetData(Format("Classic_{0}_Cleared_Stage", mode), 1000);

    struct Case
    {
        ENumGameMode mode;
        int lastLoss;
        std::string pools;
    };
    // One letter stands for one stage. After a loss at stage 6, nneeeheh means normal for 1 and 2,
    // easy for 3 to 5, hard for 6, easy for 7 and hard for 8. The order of the cases counts,
    // because a loss stays in effect: the first case needs a mode without one.
    for (const Case& test : {Case{Easy, 0, "hhhhh"},
                             {Easy, 12, "eheeeneeenehe"},
                             {Easy, 9, "eheeeneeehe"},
                             {Easy, 8, "nneeeeeheh"},
                             {Easy, 6, "nneeeheh"},
                             {Easy, 4, "nneheh"},
                             {Easy, 3, "eeeheheh"},
                             {Easy, 1, "eeeheheh"},
                             {Hard, 6, "nneeeheh"},
                             {Normal, 0, "hhhhh"}}) // no game of this mode was lost yet
    {
        SCOPED_TRACE(test.lastLoss);
        if (test.lastLoss)
            LoseAt(test.mode, test.lastLoss);
        EXPECT_EQ(PoolsOf(test.mode, test.pools.size()), test.pools);
    }
}

TEST_F(ClassicLogicTest, EachReachedStageAddsCoins)
{
    // These are the coins that one more stage adds, while the call returns the total so far: 10 +
    // 12 + 13 = 35 for stage 3 in Easy.
    const std::pair<ENumGameMode, std::vector<int>> rewards[]{
        {Easy, {10, 12, 13, 14, 15, 15, 16, 16, 16, 17}},
        {Normal, {15, 18, 20, 21, 22, 23, 23, 24, 25, 25}},
        {Hard, {20, 24, 26, 28, 29, 30, 31, 32, 33, 33}},
        {SuperHard, {0, 0}}};
    for (const auto& [mode, coins] : rewards)
    {
        InGameData game{.GameStyle = ENumGameStyle::Classic, .Mode = mode, .Stage = 0};
        int sum = 0;
        for (int reward : coins)
        {
            ++game.Stage;
            EXPECT_EQ(ClassicLogic::CalculateEndlessReward(game), sum += reward)
                << Format("{0}, stage {1}", mode, game.Stage);
        }
    }
    EXPECT_EQ(ClassicLogic::CalculateEndlessReward(5, 0.5f, 2), 8) << "7.5";
    EXPECT_EQ(ClassicLogic::CalculateEndlessReward(3, 0.5f, 2), 4) << "4.5: halves become even";
    // 3e38 is close to the largest float, about 3.4e38, which leaves no room for a total. The
    // result is then a single coin.
    EXPECT_EQ(ClassicLogic::CalculateEndlessReward(10, 3e38f, 5), 1) << "invalid config";
}

TEST_F(ClassicLogicTest, FixedBoardReplacesTheLevel)
{
    ConfigManager::Instance().easyModeConfig.initialTiles = {{0, 0, 1}, {1, 0, 1}, {0, 1, 2}, {0, 3, 2}};
    player.Begin(ENumGameStyle::Classic, Easy);
    EXPECT_EQ(GameManager::Instance->board.Pieces().size(), 4u);
}

TEST_F(ClassicLogicTest, WinPercentFollowsItsConfig)
{
    ConfigManager& config = ConfigManager::Instance();
    config.easyModeConfig.winPercentMin = config.hardModeConfig.winPercentMin = 50;
    config.easyModeConfig.winPercentMax = 90;
    config.hardModeConfig.winPercentMax = 100;
    // The row for stages 1 to 5 rises evenly from 0 to 40, so stage 2 has 10. That is a share of
    // the range between minimum and maximum: 50 + 10% of 40 = 54 in Easy. In the open row stage 8
    // has 20, which gives 58, and stages 11 and 500 both have 80, which gives 82.
    config.winPercentConfigs = {{1, 5, 0, 40}, {6, 6, 50, 50}, {7, -1, 0, 80}}; // -1: no upper limit
    struct Case
    {
        ENumGameMode mode;
        int stage;
        float percent;
    };
    for (Case test : {Case{Easy, 1, 50},
                      {Easy, 2, 54},
                      {Easy, 5, 66},
                      {Easy, 6, 70},
                      {Easy, 8, 58},
                      {Easy, 11, 82},
                      {Easy, 500, 82},
                      {Hard, 5, 70},
                      {Hard, 11, 90}})
        for (int i = 0; i < 50; ++i) // includes a random part of up to 0.3
        {
            float percent = logic.GetWinPercent(test.mode, test.stage) * 100;
            EXPECT_NEAR(percent, test.percent, 0.301f) << test.stage;
            // The random part must not push the result below the minimum; the small allowance is
            // for float rounding.
            EXPECT_GE(percent, 50 - 1e-4f);
        }
    EXPECT_EQ(logic.GetWinPercent(SuperHard, 5), 0);
    config.winPercentConfigs = {{1, 5, 0, 40}};
    // The row adds 10 for each stage after the first, so stage 10 has 90: 50 + 90% of 40 = 86.
    EXPECT_NEAR(logic.GetWinPercent(Easy, 10) * 100, 86, 0.301f) << "it goes on rising after the last row";
    config.winPercentConfigs.clear();
    EXPECT_EQ(logic.GetWinPercent(Easy, 5), 0);
}

} // namespace
} // namespace game
