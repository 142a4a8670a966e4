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
        ASSERT_EQ(grid.method.size(), style.spriteGroups.size());
        for (size_t i = 0; i < grid.method.size(); ++i)
            EXPECT_LE(grid.method[i], int(style.spriteGroups[i].spriteNames.size()));
    }
}

TEST_F(ConfigManagerTest, DealInAnimationDependsOnTheGameStyle)
{
    const CardDealingAniGroupConfig& dealing = configs.cardDealingAniGroupConfig;
    const auto* groups = dealing.animationGroups.data();
    EXPECT_EQ(dealing.ChooseRandomGroup(ENumGameStyle::Journey, EStartPath::Continue), groups + 2);
    EXPECT_EQ(dealing.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Continue), groups + 4);
    std::set<long> fresh;
    for (int i = 0; i < 50; ++i)
        fresh.insert(dealing.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Retry) - groups);
    EXPECT_EQ(fresh, (std::set<long>{0, 1, 3}));

    CardDealingAniGroupConfig few{.animationGroups = {groups[0], groups[1]}};
    EXPECT_EQ(few.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Continue), &few.animationGroups[1]);
    few.animationGroups.clear();
    EXPECT_EQ(few.ChooseRandomGroup(ENumGameStyle::Classic, EStartPath::Play), nullptr);
}

TEST(AnimationGroupTest, NegativeDelaysStartAtTheOppositeSide)
{
    AnimationGroup group{.columnDelay = 0.5f, .rowDelay = -0.25f};
    EXPECT_FLOAT_EQ(group.DelayOf({0, 7}, 6, 8), 0);
    EXPECT_FLOAT_EQ(group.DelayOf({2, 7}, 6, 8), 1);
    EXPECT_FLOAT_EQ(group.DelayOf({0, 0}, 6, 8), 1.75f);
}

} // namespace
} // namespace game
