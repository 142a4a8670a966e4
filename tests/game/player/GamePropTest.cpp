/*
 * Checks how props are counted, saved, given, used, announced when they unlock and refilled by
 * daily ads. The tests work on the props in PlayerData without a board, and Run sets a game style
 * where a rule depends on it. What is read after Restart must come from storage. Cleared stages,
 * clock and remote config are set by hand to reach each rule.
 */
#include "game/player/GameProp.h"
#include "GamePlayer.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/PlayerData.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include <limits>

namespace game
{
namespace
{

struct GamePropTest : testing::Test
{
    GamePlayer player; // before its first frame, so no game starts

    static PlayerData& Owned() { return PlayerData::Instance(); }
    static void Run(ENumGameStyle style)
    {
        // Sets only the data of a game, which is enough for rules that look at its style. No board
        // or view is opened.
        GameLogic::Instance().InGameData = std::make_shared<InGameData>(InGameData{.GameStyle = style});
    }
};

TEST_F(GamePropTest, NewPlayersOwnProps)
{
    EXPECT_EQ(Owned().HintProp.Count(), 3);
    EXPECT_EQ(Owned().UndoProp.Count(), 5);
    EXPECT_EQ(Owned().HammerProp.Count(), 3);
    EXPECT_EQ(Owned().ShuffleProp.Count(), 3);
    // The starting counts are defaults: nothing is stored for a prop until its count changes.
    EXPECT_FALSE(App::LocalStorage->HasKey("Has_Undo"));
}

TEST_F(GamePropTest, CountIsSaved)
{
    GameProp* undo = Owned().GetProp(PropConfig::PropType::Undo);
    int changes = 0;
    App::Event->AddEvent(EventDefines::OnUndoChange, App::Instance, [&] { ++changes; });
    // From 5 undos, one bought and two used leave 4, and each of the three steps sends one event.
    undo->GameBuyAdd("GameSceneView");
    undo->Use(1, "level");
    undo->Use(1, "level");
    EXPECT_EQ(changes, 3);
    player.Restart();
    EXPECT_EQ(Owned().UndoProp.Count(), 4);
    EXPECT_EQ(App::LocalStorage->GetData("Has_Undo", 0), 4);
}

TEST_F(GamePropTest, CountIsClamped)
{
    constexpr int maxInt = std::numeric_limits<int>::max();
    GameProp& hint = Owned().HintProp;
    // The map is walked in order of its keys, and each step builds on the last: 3 hints fall to 0,
    // rise to 1 and stop at 9999. The last sum would overflow int if it were not bounded first.
    for (auto [added, count] : std::map<int, int>{{-maxInt, 0}, {1, 1}, {maxInt, 9999}})
    {
        hint.Add(added, "DebugPanel", "rewards", "");
        EXPECT_EQ(hint.Count(), count);
    }
    // Using more than is owned empties the count instead of making it negative.
    hint.Use(10000, "level");
    EXPECT_EQ(hint.Count(), 0);
}

TEST_F(GamePropTest, PurchaseGivesAtLeastOneProp)
{
    RemoteConfigManager::Instance().propAdd.hammer_count = 0;
    Owned().HammerProp.GameAdsAdd();
    // A configured amount of 0 still adds one to the 3 hammers of a new player.
    EXPECT_EQ(Owned().HammerProp.Count(), 4);
}

TEST_F(GamePropTest, FirstUseAfterUnlockingIsFree)
{
    EXPECT_FALSE(Owned().HintProp.CheckUnlockShow());
    // The hint unlocks with the first cleared stage. That it was announced is saved, so it stays
    // silent after a restart too.
    StatisticsManager::UpdateBPlay();
    EXPECT_TRUE(Owned().HintProp.CheckUnlockShow());
    EXPECT_FALSE(Owned().HintProp.CheckUnlockShow()) << "is announced once";
    player.Restart();
    EXPECT_FALSE(Owned().HintProp.CheckUnlockShow());

    GameProp& hint = Owned().HintProp;
    EXPECT_TRUE(hint.HasGuideFreeUse());
    // The free use leaves the 3 hints as they are, and only the second use costs one.
    hint.Use(1, "level");
    EXPECT_EQ(hint.Count(), 3);
    hint.Use(1, "level");
    EXPECT_EQ(hint.Count(), 2);
    player.Restart();
    EXPECT_FALSE(Owned().HintProp.HasGuideFreeUse());
}

TEST_F(GamePropTest, UnlockIsAnnouncedOnlyWhereThePropExists)
{
    // Seven stages are enough to unlock both props, so below only the game style decides.
    for (int i = 0; i < 7; ++i)
        StatisticsManager::UpdateBPlay();
    Run(ENumGameStyle::Classic);
    EXPECT_FALSE(Owned().UndoProp.CheckUnlockShow());
    EXPECT_TRUE(Owned().ShuffleProp.CheckUnlockShow());
    // The refused check in the classic game must not use up the announcement, which is still due
    // here.
    Run(ENumGameStyle::Journey);
    EXPECT_TRUE(Owned().UndoProp.CheckUnlockShow());
}

TEST_F(GamePropTest, FreeAdsAreLimitedPerDay)
{
    constexpr long long day = 24 * 60 * 60 * 1000;
    GameProp& hint = Owned().HintProp;
    Owned().RefreshDailyFreeAdToday();
    EXPECT_TRUE(hint.TryUseDailyFreeAdChance());
    EXPECT_FALSE(hint.TryUseDailyFreeAdChance());
    // A second refresh on the same date must not give the used chance back.
    Owned().RefreshDailyFreeAdToday();
    EXPECT_EQ(hint.DailyFreeAdLeftCount(), 0);
    Clock::SetUnixMs(Clock::UnixMs() + day);
    Owned().RefreshDailyFreeAdToday();
    EXPECT_EQ(hint.DailyFreeAdLeftCount(), 1);

    // Any other date renews them, as after a flight to the west.
    EXPECT_TRUE(hint.TryUseDailyFreeAdChance());
    Clock::SetUnixMs(Clock::UnixMs() - day);
    Owned().RefreshDailyFreeAdToday();
    EXPECT_EQ(hint.DailyFreeAdLeftCount(), 1);

    // Switching the ads off also takes away the chance that is still left, and the restart must
    // not bring it back.
    RemoteConfigManager::Instance().propAdd.enable = false;
    Owned().RefreshDailyFreeAdToday();
    EXPECT_EQ(hint.DailyFreeAdLeftCount(), 0);
    player.Restart();
    EXPECT_EQ(Owned().HintProp.DailyFreeAdLeftCount(), 0);
}

} // namespace
} // namespace game
