#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/audio/AudioKit.h"
#include <filesystem>

namespace game
{
namespace
{

TEST(StartTest, APlayerSeesTheGameGettingReady)
{
    GamePlayer player;
    player.Wait(1);
    EXPECT_EQ(player.Read("InitLoadingView/txt_title"), "Pondlight");
    float part = Scene::Root().Child("img_progress")->fill.x;
    player.Wait(0.5f);
    EXPECT_GT(Scene::Root().Child("img_progress")->fill.x, part);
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
