#include "framework/ui/UIButton.h"

#include "AppPlayer.h"
#include "engine/values/Format.h"
#include "framework/ui/UIButtonClickScaleEffect.h"

namespace game
{
namespace
{

using namespace Utility;

struct UIButtonTest : testing::Test
{
    AppPlayer player;
    Ref<Node> button = Scene::Root().Add("button");
    std::string eventLog;

    UIButtonTest()
    {
        button->size = {100, 100};
        UIButton::BtnClickPreCallback = [this](BtnSoundType sound, BtnVibrationType vibration) {
            eventLog += ToText(sound) + " " + ToText(vibration) + ",";
        };
    }
    ~UIButtonTest() override { UIButton::BtnClickPreCallback = {}; }
};

TEST_F(UIButtonTest, OnlyTheLastListenerRunsAfterSoundAndVibration)
{
    UIButton::AddButtonListener(button, button, [this] { eventLog += "first,"; });
    UIButton::AddButtonListener(
        button, button, [this] { eventLog += "second,"; },
        {.soundType = BtnSoundType::None, .vibrationType = BtnVibrationType::Success});
    player.Tap("button");
    EXPECT_EQ(eventLog, "None Success,second,");
}

TEST_F(UIButtonTest, EmptyActionStillPlaysTheSound)
{
    UIButton::AddButtonListener(button, button, std::function<void()>());
    player.Tap("button");
    EXPECT_EQ(eventLog, "NormalClick LightImpact,");
}

TEST_F(UIButtonTest, ScalesWhilePressed)
{
    UIButton::AddButtonListener(button, button, [] {}, {.effectType = BtnEffectType::ScaleInner});
    UIButton::AddButtonListener(button, button, [] {}, {.pressScale = 0.05f});
    player.Wait(0.1f);
    ASSERT_EQ(button->GetAll<UIButtonClickScaleEffect>().size(), 1);
    button->clickable = false; // a disabled button is animated, too
    Scene::Press({});
    EXPECT_EQ(button->scale, 0.1f);
    Scene::Release({500, 500});
    EXPECT_EQ(button->scale, 1);

    UIButton::AddButtonListener(button, button, [] {}, {.effectType = BtnEffectType::None});
    player.Wait(0.1f);
    EXPECT_TRUE(button->GetAll<UIButtonClickScaleEffect>().empty());
}

TEST_F(UIButtonTest, ScaleInnerScalesOnlyTheInnerNode)
{
    UIButton::AddButtonListener(button, button, [] {}, {.effectType = BtnEffectType::ScaleInner});
    Scene::Press({});
    EXPECT_EQ(button->scale, 1); // no scale effect
    Scene::Release({});

    Ref<Node> inner = button->Add("inner");
    UIButton::AddButtonListener(button, button, [] {}, {.effectType = BtnEffectType::ScaleInner});
    Scene::Press({});
    EXPECT_EQ(button->scale, 1);
    EXPECT_FLOAT_EQ(inner->scale, 0.96f);
}

TEST_F(UIButtonTest, EventTriggerListenersAddUp)
{
    UIButton::AddEventTriggerListener(button, &Node::pressed, button, [this] { eventLog += "pressed,"; });
    UIButton::AddEventTriggerListener(button, &Node::pressed, button, [this] { eventLog += "again,"; });
    Scene::Press({});
    EXPECT_EQ(eventLog, "pressed,again,");
}

} // namespace
} // namespace game
