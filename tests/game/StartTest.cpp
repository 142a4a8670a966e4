#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include <filesystem>

namespace game
{
namespace
{

TEST(StartTest, ANewPlayerFindsABoard)
{
    GamePlayer player;
    player.Wait(0.1f);
    EXPECT_TRUE(player.Sees("txt_title")) << "the game gets ready";
    player.Wait(3);
    EXPECT_EQ(player.Read("txt_stage"), "Stage 1");
    EXPECT_FALSE(player.Sees("txt_title"));
}

// A wrong member, a missing node, an unknown component: whatever a template gets wrong, it says here.
TEST(TemplatesTest, EveryTemplateCanBeMade)
{
    GamePlayer player;
    player.Wait(0.5f);
    for (std::string kind : {"Prefab", "Root"})
        for (const auto& file :
             std::filesystem::directory_iterator("../../assets/Assets/QNGame/Bundles/" + kind))
            Scene::Root()
                .AddTemplate("Assets/QNGame/Bundles/" + kind + "/" + file.path().stem().string())
                ->Destroy();
}

} // namespace
} // namespace game
