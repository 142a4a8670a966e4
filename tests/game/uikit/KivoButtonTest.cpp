/*
 * Tests where a button puts its icon, label and price. Most tests create a button under the
 * player's top node, wait briefly for the layout and compare the world areas of the parts with
 * that of the button. GapsIn does this for a given width and returns the distances between the
 * parts, and the last test sets the contents from a JSON template instead of code.
 */
#include "sdk/uikit/widgets/KivoButton.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "uikit/KitPlayer.h"
#include <cmath>

namespace game
{

// Returns the gaps between the visible parts, and checks that they are inside the button.
static std::vector<int> GapsIn(KitPlayer& player, const sdk::KivoButtonProps& props, float width)
{
    Ref<Node> button = sdk::KivoButton::Create(player.top, props)->node;
    button->size.x = width;
    player.Wait(0.1f);
    const Rect all = button->WorldArea();
    std::vector<int> gaps;
    float end = all.min.x;
    // The names are in the order expected from left to right. Hidden parts are skipped, so a gap
    // is measured between visible neighbours.
    for (const char* name : {"leading_icon", "txt_action", "trailing_icon", "txt_info"})
        if (Ref<Node> part = button->Child(name); part->Shown())
        {
            const Rect area = part->WorldArea();
            gaps.push_back(int(std::round(area.min.x - end)));
            end = area.max.x;
        }
    // The first value is the margin at the left edge, not a gap. It is checked and then removed,
    // so four visible parts return three numbers.
    EXPECT_GE(gaps.front(), 15);
    EXPECT_LE(end, all.max.x - 15);
    gaps.erase(gaps.begin());
    return gaps;
}

TEST(KivoButtonTest, TheGapAfterTheFirstPartIsWider)
{
    KitPlayer player;
    const std::string icon = "Assets/Kivo/UI/Bundle/Common/icon_ad";
    using Gaps = std::vector<int>;
    EXPECT_EQ(GapsIn(player, {"Buy", icon, "150", icon, "", ""}, 680), (Gaps{24, 8, 8}));
    // Here the contents are too wide for 300, yet the gaps are the same: the parts have to give
    // way, not the spaces.
    EXPECT_EQ(GapsIn(player, {"Buy one more hammer", icon, "150 coins", icon, "", ""}, 300),
              (Gaps{24, 8, 8}));
    EXPECT_EQ(GapsIn(player, {.actionKey = "Buy", .infoKey = "150", .trailingPath = icon}, 680),
              (Gaps{24, 8}));
    // The wide gap follows whichever part comes first, here the label and in the next case the
    // icon.
    EXPECT_EQ(GapsIn(player, {.actionKey = "Buy", .infoKey = "150"}, 680), (Gaps{24}));
    EXPECT_EQ(GapsIn(player, {.actionKey = "Buy one more hammer", .leadingPath = icon}, 300), (Gaps{24}));
}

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
    // The missing picture is reported once, and the label is centred as if no icon had been asked
    // for.
    EXPECT_EQ(player.Errors().size(), 1u);
    EXPECT_NEAR(button->node.Child("txt_action")->WorldPosition().x, button->node.WorldPosition().x, 1);
}

TEST(KivoButtonTest, ATemplateCanSetTheContents)
{
    KitPlayer player;
    TemporaryFolder folder;
    // The component's name in the JSON holds the same fields that KivoButtonProps has in code. The
    // file's name without its extension is the template's name, and the folder must be added
    // before the template is used.
    Files::Write(folder.path + "/page.json", R"({"/btn_ok": {"use": "Resources/widgets/kivo_button",
        "KivoButton": {"actionKey": "k_common_ok", "styleCode": "Default:Secondary"}}})");
    Assets::AddFolder(folder.path);
    Ref<Node> button = player.top->AddTemplate("page")->Child("btn_ok");
    player.Wait(0.1f);
    // The key was translated, and the style code led to the white sprite.
    EXPECT_EQ(player.Read("btn_ok/parts/txt_action"), "OK");
    EXPECT_EQ(button->sprite, "Assets/Kivo/UI/Bundle/Common/btn_white");
    EXPECT_NEAR(button->Child("txt_action")->WorldPosition().x, button->WorldPosition().x, 1);
    EXPECT_FALSE(button->Child("txt_summary")->Shown());
}

} // namespace game
