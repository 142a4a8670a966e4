/*
 * Tests how the layout widgets size and place nodes. The fixture hangs a 300 x 100 box under the
 * player's top node, and Add gives a child its size. Most tests call LayOutNow and read the areas
 * at once, while those that depend on the notch or the screen size change ThisDevice and then let
 * the player run for a moment. Positions count from the centre of the parent, with y pointing up.
 */
#include "sdk/uikit/layout/Flexible.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "sdk/uikit/measures/DesignAdapter.h"
#include "uikit/KitPlayer.h"

namespace game
{
namespace
{

struct FlexibleTest : testing::Test
{
    Ref<Node> Add(Ref<Node> parent, Vec2 size)
    {
        Ref<Node> child = parent->Add("child");
        child->size = size;
        return child;
    }

    KitPlayer player;
    const Ref<Node> box = Add(player.top, {300, 100});
};

TEST_F(FlexibleTest, ChildrenShareARowByTheirWeights)
{
    box->Add<sdk::FlexibleRow>();
    // The expected numbers leave a gap of 5 between neighbours: 300 - 50 - 2 * 5 = 240 is shared 1
    // : 2, which makes 80 and 160.
    Ref<Node> fixed = Add(box, {50, 50}), one = Add(box, {0, 50}), two = Add(box, {0, 50});
    one->Add<sdk::FlexChild>()->SetWeight(1);
    two->Add<sdk::FlexChild>()->SetWeight(2);
    box->LayOutNow();
    EXPECT_EQ(one->Area().Size().x, 80);
    EXPECT_EQ(two->Area().Size().x, 160);
    // From the left edge at -150, past the fixed child and one gap (55), to the middle of a child
    // 80 wide (40).
    EXPECT_EQ(one->position.x, -150 + 55 + 40);
}

TEST_F(FlexibleTest, ColumnAlignsItsChildren)
{
    auto column = box->Add<sdk::FlexibleColumn>();
    Ref<Node> child = Add(box, {50, 20});
    box->LayOutNow();
    // Without settings, the child is at the top (50 - 20 / 2 = 40) and centred across the column.
    EXPECT_EQ(child->position, (Vec2{0, 40}));
    column->SetMainAxisAlignment(sdk::MainAxisAlignment::End);
    column->SetCrossAxisAlignment(sdk::CrossAxisAlignment::Start);
    box->LayOutNow();
    EXPECT_EQ(child->position, (Vec2{-125, -40}));
    column->SetCrossAxisAlignment(sdk::CrossAxisAlignment::Stretch);
    box->LayOutNow();
    EXPECT_EQ(child->Area().Size().x, 300);
}

TEST_F(FlexibleTest, AddsAndRemovesChildren)
{
    auto row = box->Add<sdk::URow>();
    Ref<Node> child = Add(player.top, {50, 50});
    row->AddChild(child);
    EXPECT_EQ(child->Parent(), box);
    row->RemoveChild(child);
    EXPECT_TRUE(box->Children().empty());
    row->AddChild(child);
    row->ClearChildren();
    EXPECT_TRUE(box->Children().empty());
}

TEST_F(FlexibleTest, SizeFitterCanKeepTheWidth)
{
    box->text = "A text that is much longer than its node is wide, and so needs more than one line";
    box->Add<sdk::UIContentSizeFitter>();
    box->fitsWidth = false;
    box->LayOutNow();
    // The width stays, so the text has to wrap, and the height grows beyond the 100 that the box
    // had.
    EXPECT_EQ(box->Area().Size().x, 300);
    EXPECT_GT(box->Area().Size().y, 100);
}

TEST_F(FlexibleTest, AFrameStaysClearOfTheNotch)
{
    Ref<Node> frame = player.top->Add("frame");
    frame->Add("background");
    ThisDevice().safeArea = {.left = 80, .bottom = 60, .top = 100};
    frame->Add<sdk::Frame>()->SetBackground("");
    player.Wait(0.1f);
    // Left and top insets shrink the frame: 1080 - 80 and 2340 - 100. The bottom inset of 60
    // doesn't, so the lower edge stays at -1170.
    EXPECT_EQ(frame->Area().Size(), (Vec2{1000, 2240}));
    EXPECT_EQ(frame->ToWorld(frame->Area().min), (Vec2{-460, -1170}));
    EXPECT_FALSE(frame->Child("background")->Shown());
}

TEST_F(FlexibleTest, DesignAdapterScalesWithTheCanvas)
{
    Assets::AddFolder("templates");
    engine::Node& bar = *player.top->AddTemplate("GrowingBar");
    EXPECT_EQ(bar.size, (Vec2{100, 200}));
    bar.size.x = 500;                   // the width doesn't depend on the canvas
    ThisDevice().pixels = {1080, 2808}; // 20 % higher than the design
    player.Wait(0.1f);
    EXPECT_FLOAT_EQ(bar.size.y, 240);
    EXPECT_EQ(bar.size.x, 500);
    EXPECT_FLOAT_EQ(bar.layout.spacing, 12);
    // Changed by hand, so that the reset has to restore more than the size. The screen is still
    // 2808 high, yet the height returns to 200 and not to 240.
    bar.anchor.min.x = 0;
    bar.position.x = 50;
    bar.Get<sdk::DesignAdapter>()->ResetToOriginal();
    EXPECT_EQ(bar.size, (Vec2{100, 200}));
    EXPECT_EQ(bar.anchor.min.x, 0.5f);
    EXPECT_EQ(bar.position.x, 0);

    bar.anchor = {{0, 0}, {1, 1}}; // fills its parent: its size depends on that
    bar.size = {-200, -400};
    bar.Get<sdk::DesignAdapter>()->UpdateLayout();
    EXPECT_EQ(bar.size, (Vec2{-200, -400}));
}

} // namespace
} // namespace game
