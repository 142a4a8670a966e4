/*
 * Replaces the running game with a new one and measures the nodes of its screen.
 */
#include "ScreenPlayer.h"

#include "game/flow/GameLogic.h"

namespace game
{

void ScreenPlayer::Begin(ENumGameStyle style, ENumGameMode mode)
{
    Wait(0.5f);
    GameLogic::Instance().EndGame(EEndPath::Fail); // the previous game
    ASSERT_TRUE(GameLogic::Instance().CreateGame(style, mode, EStartPath::Play));
    // The game may become active some frames after its creation, so it gets up to 100 waits of 0.1
    // s, 10 s in all.
    for (int i = 0; i < 100 && !GameLogic::Instance().IsGameActive; ++i)
        Wait(0.1f);
    ASSERT_TRUE(GameLogic::Instance().IsGameActive);
}

Rect ScreenPlayer::BoundsOf(const Node& node) const
{
    EXPECT_TRUE(node.Visible()) << node.name;
    return node.WorldArea();
}

std::string ScreenPlayer::Touches(const std::string& name) const
{
    Ref<Node> touched = Scene::HitTest(BoundsOf(name).Center());
    return touched ? touched->name : "";
}

} // namespace game
