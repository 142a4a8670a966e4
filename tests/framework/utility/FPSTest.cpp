#include "framework/utility/FPS.h"
#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "kit/Player.h"
#include <gtest/gtest.h>

namespace game
{

struct FPSTest : testing::Test
{
    Player player;
    Ref<Node> root;

    FPSTest()
    {
        Scene::SetLayers({"Default", "NotifyLayer"});
        root = Scene::Root().Add("Root");
        root->Add<FPS>();
    }

    void Run(int framesPerSecond)
    {
        for (int frame = 0; frame < framesPerSecond; ++frame)
            Scene::Frame(1.f / framesPerSecond);
    }
};

TEST_F(FPSTest, ShowsTheFrameRate)
{
    Ref<Node> label = root->Child("FPS");
    const std::tuple<int, std::string, Color> cases[]{
        {60, "FPS:60.0", {0, 1, 0}}, {40, "FPS:40.0", {1, 1, 0}}, {24, "FPS:24.0", {1, 0, 0}}};
    for (const auto& [frames, text, color] : cases)
    {
        Run(frames);
        Run(frames);
        EXPECT_EQ(label->text, text);
        EXPECT_EQ(label->font.color, color) << text;
    }
    EXPECT_EQ(label->font.size, 57);
    EXPECT_EQ(label->ToWorld({}), (Vec2{-540, 1170}));
}

} // namespace game
