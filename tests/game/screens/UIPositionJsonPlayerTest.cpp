/*
 * Plays small JSON motions on a node and checks its position at the start, halfway and at the end.
 * Play() of the fixture writes the text to a temporary folder known to Assets, points the
 * component at that file and starts it; Player then moves the time on. Wrong files must end the
 * task at once with one logged error, and PositionAt() is checked apart from playing.
 */
#include "game/screens/journey/UIPositionJsonPlayer.h"
#include "engine/assets/Assets.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <fstream>
#include <gtest/gtest.h>

namespace game
{
namespace
{

class UIPositionJsonPlayerTest : public testing::Test
{
protected:
    UIPositionJsonPlayerTest() { Assets::AddFolder(folder.path); }

    Task Play(const std::string& text)
    {
        // Each text gets a file name of its own, so that no result depends on whether a file is
        // read twice.
        motion->json = Format("motion_{0}.json", ++files);
        std::ofstream(folder.path + "/" + motion->json) << text;
        return motion->Play();
    }

    // Declared first and so destroyed last, after the objects that use its files.
    TemporaryFolder folder;
    Player player;
    const Ref<Node> node = Scene::Root().Add("box");
    const Ref<UIPositionJsonPlayer> motion = node->Add<UIPositionJsonPlayer>();
    int files = 0;
};

// Plays animations of one second between different positions.
TEST_F(UIPositionJsonPlayerTest, CurvesAreScaledToStartAndEnd)
{
    // The range 0 to 300 is stretched to the way from 0 to 600: 150 at half time becomes 300. The
    // missing value of the first key counts as 0.
    const std::string To300 =
        R"({"property": "MoveX", "keyframes": [{"time": 0}, {"time": 1, "value": 300}]})";
    // Starts and ends at 7, so there is no range to stretch. The offset is added to the straight
    // way instead: 300 + (57 - 7) = 350.
    const std::string AndBack = R"({"property": "moveX", "duration": 1, "keyframes": [
        {"time": 0, "value": 7}, {"time": 0.5, "value": 57}, {"time": 1, "value": 7}]})";
    // A cubic curve with slope 4 at its start gives 0.125 * 4 + 0.5 * 1 = 1 at half time, so y is
    // already at 100.
    const std::string Steep = R"({"property": "moveY", "keyframes": [
        {"time": 0, "value": 0, "hasTangents": true, "outTangent": 4},
        {"time": 1, "value": 1, "hasTangents": true, "inTangent": 0}]})";
    // The keys start over after 0.4 s, so 0.5 s reads them at 0.1 s, a quarter of the way. Keys
    // without tangents are flat there: 3/16 - 2/64 = 0.15625, times 600 is 93.75.
    const std::string Again = R"({"property": "moveX", "postWrapMode": 2, "keyframes": [
        {"time": 0, "value": 0}, {"time": 0.4, "value": 40}]})";
    struct Case
    {
        const char* name;
        std::string slots;
        Vec2 half; // position at half time
    };
    for (const Case& test :
         {Case{"stretched, and straight on the other axis", R"({"tracks": [)" + To300 + "]}", {300, 50}},
          {"there and back", R"({"tracks": [)" + AndBack + "]}", {350, 50}},
          {"with slopes", R"({"tracks": [)" + Steep + "]}", {300, 100}},
          {"repeated", R"({"duration": 1, "tracks": [)" + Again + "]}", {93.75f, 50}},
          {"of the node itself, not of another",
           R"({"targets": [{"path": "lid", "tracks": [)" + To300 +
               R"(]}, {"path": "MotionRoot", "tracks": [)" + AndBack + "]}], \"tracks\": [" + Steep + "]}",
           {350, 50}},
          {"the last track of an axis", R"({"tracks": [)" + To300 + "," + AndBack + "]}", {350, 50}},
          {"the first slot that has one",
           R"({}, null, {"tracks": [)" + AndBack + R"(]}, {"tracks": []})",
           {350, 50}}})
    {
        SCOPED_TRACE(test.name);
        motion->start = {0, 0};
        motion->end = {600, 100};
        Task playing = Play(R"({"slots": [)" + test.slots + "]}");
        // Play() places the node at the start before a frame has passed.
        EXPECT_EQ(node->position, Vec2());
        player.Wait(0.5f);
        EXPECT_NEAR(node->position.x, test.half.x, 0.5f);
        EXPECT_NEAR(node->position.y, test.half.y, 0.5f);
        motion->end = {-100, 40}; // the target may change meanwhile
        player.Wait(0.6f);
        EXPECT_TRUE(playing.Done());
        EXPECT_EQ(node->position, Vec2(-100, 40));
    }
}

TEST_F(UIPositionJsonPlayerTest, InvalidFilesAreLoggedAndMoveNothing)
{
    for (const auto& [text, error] :
         {std::pair{"", "缺少 JSON 文件"},
          {"{\"slots\": [", "无法解析"},
          {R"({"slots": [{"tracks": [{"property": "scale"}]}]})", "没有找到 moveX/moveY"},
          {R"({"slots": [{"tracks": [{"property": "moveX"}]}]})", "没有可播放的位置关键帧"}})
    {
        motion->end = {50, 50};
        EXPECT_TRUE(Play(text).Done());
        EXPECT_EQ(node->position, Vec2());
        std::vector<std::string> errors = player.Errors();
        // One error in each round also relies on Errors() dropping those it has returned.
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_NE(errors[0].find(error), std::string::npos) << errors[0];
    }
}

TEST_F(UIPositionJsonPlayerTest, ConvertsWorldPositions)
{
    Ref<Node> parent = Scene::Root().Add("parent");
    // Offset, size, scale and anchor all take part in the conversion, so none of them is left at a
    // neutral value.
    parent->position = {100, 200};
    parent->size = {80, 60};
    parent->scale = 2;
    node->Reparent(parent);
    node->anchor = {{1, 1}, {1, 1}};
    node->position = motion->PositionAt({-40, 70});
    EXPECT_EQ(node->WorldPosition(), Vec2(-40, 70));
}

} // namespace
} // namespace game
