/*
 * Checks the state of a game as it is saved under a key and restored: nothing gets lost, the JSON
 * layout stays the same, and damaged text is refused with an error. The last two tests cover what
 * the state works out itself, namely which records are still to be celebrated and what a stage
 * scored. Games are compared as JSON, so the comparison covers what is saved.
 */
#include "game/player/InGameData.h"
#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"

namespace game
{
namespace
{

struct InGameDataTest : testing::Test
{
    GamePlayer player; // before its first frame, so no game starts
};

TEST_F(InGameDataTest, SavedGameIsRestored)
{
    InGameData game{.GameStyle = ENumGameStyle::Classic,
                    .Mode = ENumGameMode::Hard,
                    .Stage = 7,
                    .Score = 90,
                    .PreStageScore = -4}; // moves from before the last restart were undone
    game.SetBreakRecordType(EModeScoreType::Weekly);
    // The param of 1LL << 40 does not fit into 32 bits, so a narrowing on the way to storage and
    // back would be noticed.
    game.UndoHistory.push_back({.tilesToRestore = {{.id = 3, .cell = {1, 2}, .face = 5, .param = 1LL << 40}},
                                .layeredDeck = std::vector{4, 5},
                                .undoScore = 6});
    game.SaveData("Test_Game");
    player.Restart();

    auto restored = InGameData::RestoreData("Test_Game");
    ASSERT_TRUE(restored);
    EXPECT_EQ(ToJson(*restored), ToJson(game));
    InGameData::DeleteData("Test_Game");
    EXPECT_FALSE(InGameData::RestoreData("Test_Game"));
}

// The format must not change, as players have saved games in it.
TEST_F(InGameDataTest, KeepsItsFormat)
{
    std::string text = ToJson(InGameData{.Mode = ENumGameMode::Easy});
    // The text must begin with these fields in this order, hence position 0. What follows them is
    // left open.
    EXPECT_EQ(text.find(R"({"GameStyle":0,"Mode":1,"StartPath":0,"Stage":1,"Score":0,"ReplayCount":0,)"
                        R"("BreakEffectRecorded":{"Daily":[false,false],"Weekly":[false,false],)"
                        R"("Monthly":[false,false],"Yearly":[false,false],"AllTime":[false,false]},)"),
              0)
        << text;
}

TEST_F(InGameDataTest, InvalidSavedGameIsRejected)
{
    // The first four are cut off or of the wrong type. The others are well-formed but break a
    // rule: a stage below 1, a negative score, and a record without its two flags.
    for (const char* text : {"{\"Stage\":3", "[]", "null", "{\"Stage\":\"many\"}", "{\"Stage\":0}",
                             "{\"Score\":-1}", "{\"BreakEffectRecorded\":{\"Daily\":[]}}"})
    {
        App::LocalStorage->SetData("Test_Game", text);
        EXPECT_FALSE(InGameData::RestoreData("Test_Game")) << text;
        // Exactly one error is expected in each round, so Errors must also hand over and forget
        // the earlier ones.
        EXPECT_EQ(player.Errors(),
                  std::vector<std::string>{"InGameData RestoreData Error!! error:" + std::string(text)});
    }
}

TEST_F(InGameDataTest, ARecordIsCelebratedOnce)
{
    InGameData game;
    EXPECT_EQ(game.GetBreakRecordType(), EModeScoreType::None);
    game.SetBreakRecordType(EModeScoreType::Yearly);
    // Neither a lesser record nor None replaces the yearly one as the reported type, yet the daily
    // one is noted for its own celebration.
    game.SetBreakRecordType(EModeScoreType::Daily);
    game.SetBreakRecordType(EModeScoreType::None);
    EXPECT_EQ(game.GetBreakRecordType(), EModeScoreType::Yearly);
    // The check also marks the record as celebrated, so the same question gets false the second
    // time. A record that was not broken gives false at once.
    EXPECT_TRUE(game.CheckBreakRecordEffectRecorded(EModeScoreType::Daily));
    EXPECT_FALSE(game.CheckBreakRecordEffectRecorded(EModeScoreType::Daily));
    EXPECT_FALSE(game.CheckBreakRecordEffectRecorded(EModeScoreType::AllTime));

    // Saves of older versions may say that a record was celebrated which is still to be broken.
    ASSERT_TRUE(FromJson(R"({"BreakEffectRecorded": {"Daily": [false, true]}})", game).error.empty());
    // Breaking the record must reset the second flag loaded above, or its celebration would be
    // skipped.
    game.SetBreakRecordType(EModeScoreType::Daily);
    EXPECT_TRUE(game.CheckBreakRecordEffectRecorded(EModeScoreType::Daily));
}

TEST_F(InGameDataTest, ScoreOfAStageIsCalculatedAtItsEnd)
{
    InGameData game{.Score = 100};
    game.CalculateStageStart();
    game.Score += 30;
    game.CalculateStageEnd();
    // Holds what the stage added, 130 - 100 = 30, not the total. CalculateStageStart must
    // therefore run before the score changes.
    EXPECT_EQ(game.PreStageScore, 30);
}

} // namespace
} // namespace game
