#include "sdk/uikit/widgets/KivoButton.h"
#include "uikit/KitPlayer.h"

namespace game
{

TEST(KivoButtonTest, ALongLabelLeavesRoomForThePrice)
{
    KitPlayer player;
    auto button = sdk::KivoButton::Create(
        player.top, {.actionKey = "Play on from here with one more hammer", .infoKey = "1,240"});
    player.Wait(0.1f);
    const Rect all = button->node.WorldArea();
    for (const char* name : {"txt_action", "txt_info"})
    {
        const Rect part = button->node.Child(name)->WorldArea();
        EXPECT_GE(part.min.x, all.min.x) << name;
        EXPECT_LE(part.max.x, all.max.x) << name;
    }
}

TEST(KivoButtonTest, AMissingIconTakesNoRoom)
{
    KitPlayer player;
    auto button = sdk::KivoButton::Create(player.top, {.actionKey = "OK", .leadingPath = "Assets/none"});
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_NEAR(button->node.Child("txt_action")->WorldPosition().x, button->node.WorldPosition().x, 1);
}

} // namespace game
