/*
 * Checks the game's bundled configuration through the ConfigManager singleton: lookups by mode and
 * number, the pictures that styles and grids name, and the choice of deal-in animations and tile
 * delays. The fixture builds its GamePlayer before it asks for the configuration, and the player's
 * list of logged errors tells which fallbacks are reported.
 */
#include "game/board/ConfigManager.h"

#include "engine/assets/Assets.h"
#include "game/GamePlayer.h"
#include <set>

namespace game
{
namespace
{

class ConfigManagerTest : public ::testing::Test
{
protected:
    GamePlayer player;
    const ConfigManager& configs = ConfigManager::Instance();
};

TEST_F(ConfigManagerTest, ModesAndGridsAreFoundByTheirNumbers)
{
    EXPECT_EQ(configs.GetModeConfig(ENumGameMode::Hard)->unlockStage, 5);
    EXPECT_EQ(configs.GetModeConfig(ENumGameMode::Guide), nullptr);
    EXPECT_EQ(configs.GetGridConfigById(3)->gridHeight, 12);
    EXPECT_EQ(configs.GetGridConfigById(0), nullptr);
    EXPECT_EQ(configs.GetGridConfigById(4), nullptr);
    // Three lookups above return null, yet exactly two errors are expected, so not every miss is
    // an error.
    EXPECT_EQ(player.Errors().size(), 2u);
}

TEST_F(ConfigManagerTest, EveryBoardHasItsPictureAndEnoughFaces)
{
    const TileStyle& style = configs.tileStyles.at(0);
    EXPECT_EQ(style.spriteNames.size(), 36u);
    for (const std::string& name : style.spriteNames)
        EXPECT_TRUE(
            Assets::Has("Assets/QNGame/Bundles/Atlas/" + style.spriteAtlasPath + ".spriteatlas/" + name));
    for (ENumGameMode mode : {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard})
    {
        const GridConfig& grid = configs.GetModeConfig(mode)->gridConfig;
        EXPECT_TRUE(
            Assets::Has("Assets/QNGame/Bundles/Textures/Backgrounds/" + grid.gridBackgroundImg + ".png"));
        // Entry i of method belongs to sprite group i. The assertion ends the test on different
        // lengths, before the loop could index past the end of a list.
        ASSERT_EQ(grid.method.size(), style.spriteGroups.size());
        for (size_t i = 0; i < grid.method.size(); ++i)
            EXPECT_LE(grid.method[i], int(style.spriteGroups[i].spriteNames.size()));
    }
}

TEST_F(ConfigManagerTest, DealInAnimationDependsOnTheGameStyle)
{
    const CardDealingAniGroupConfig& dealing = configs.cardDealingAniGroupConfig;
    // The chosen group is a pointer into this vector, so subtracting the base address gives its
    // index.
    const auto* groups = dealing.animationGroups.data();
    EXPECT_EQ(dealing.ChooseRandomGroup(ENumGameStyle::Journey, EStartPath::Continue), groups + 2);
    EXPECT_EQ(dealing.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Continue), groups + 4);
    // If the three groups were equally likely, fifty draws would miss one of them with a chance of
    // about 3 * (2/3)^50, or 5 in a billion.
    std::set<long> fresh;
    for (int i = 0; i < 50; ++i)
        fresh.insert(dealing.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Retry) - groups);
    EXPECT_EQ(fresh, (std::set<long>{0, 1, 3}));

    // Index 4, the choice for this style and path above, does not exist among two groups, so index
    // 1 is expected instead.
    CardDealingAniGroupConfig few{.animationGroups = {groups[0], groups[1]}};
    EXPECT_EQ(few.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Continue), &few.animationGroups[1]);
    few.animationGroups.clear();
    EXPECT_EQ(few.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Play), nullptr);
}

TEST_F(ConfigManagerTest, EachTileHasItsOwnDelay)
{
    using enum DealInEffectType;
    // A table is indexed by column, then row: in the first one, cell {0, 1} of a 1 by 2 board gets
    // 2.
    AnimationGroup group{.dealInEffectType = Scale, .difficultyConfigs = {{{{1, 2}}}, {{{3}, {4}}}}};
    auto delayOf = [&](int width, int height, Cell cell) {
        const TileDealIn tile = group.GetTileDelay(width, height, cell);
        return std::pair(tile.delay, tile.effect);
    };
    EXPECT_EQ(delayOf(1, 2, {0, 1}), std::pair(2.f, Scale));
    EXPECT_EQ(delayOf(2, 1, {1, 0}), std::pair(4.f, Scale));
    EXPECT_EQ(delayOf(3, 1, {0, 0}), std::pair(0.f, FromTopDrop)) << "a size without a table";

    group.difficultyConfigs.push_back({{{5, 6}, {7, 8}}});
    EXPECT_EQ(delayOf(3, 1, {1, 0}), std::pair(7.f, Scale)) << "the third table serves other sizes";
    EXPECT_TRUE(player.Errors().empty());
    // Column 2 lies outside the third table, which has two columns. The default is the same as for
    // a missing table, but this time it is logged.
    EXPECT_EQ(delayOf(3, 1, {2, 0}), std::pair(0.f, FromTopDrop));
    EXPECT_EQ(player.Errors().size(), 1u);
}

} // namespace
} // namespace game
