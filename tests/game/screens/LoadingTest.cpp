/*
 * Plays the two loading screens and the listener for removed nodes by waiting set times and then
 * looking. Each test makes its own player first, then opens a screen through App::UI or
 * App::ChangeProcedure and reads the outcome from App::UI and the nodes under Scene::Root().
 */
#include "GamePlayer.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GuideLogic.h"
#include "game/flow/InitLoadingState.h"
#include "game/screens/common/DisposeListener.h"
#include "game/screens/common/InitLoadingView.h"
#include "game/screens/common/LoadingView.h"

namespace game
{
namespace
{

TEST(LoadingTest, MenuOpensWhenTheBarIsFull)
{
    GamePlayer player;
    player.Wait(0.5f);
    App::UI->CloseAll();
    App::ChangeProcedure<InitLoadingState>();
    player.Wait(0.6f);
    EXPECT_TRUE(player.Sees("InitLoadingView"));
    EXPECT_GT(Scene::Root().Child("img_progress")->fill.x, 0.3f);
    player.Wait(1);
    EXPECT_FALSE(App::UI->GetUI<InitLoadingView>());
    EXPECT_TRUE(player.Sees("MainBarView"));
}

TEST(LoadingTest, LoadingViewClosesByItself)
{
    GamePlayer player;
    player.Wait(0.5f);
    int actions = 0;
    App::UI->OpenAsync<LoadingView>({.action = [&] {
        ++actions;
        // Checked inside the action, as the background must be fully opaque at the very moment the
        // action runs.
        EXPECT_EQ(Scene::Root().Child("LoadingView/img_bg")->alpha, 1);
    }});
    player.Wait(1.2f);
    EXPECT_EQ(actions, 1);
    EXPECT_FALSE(App::UI->GetUI<LoadingView>());

    // Without an action nothing closes the view early: it is still seen after 9 seconds and is
    // gone after 10.2.
    App::UI->OpenAsync<LoadingView>();
    player.Wait(9);
    EXPECT_TRUE(player.Sees("LoadingView"));
    player.Wait(1.2f);
    EXPECT_FALSE(App::UI->GetUI<LoadingView>());
}

TEST(LoadingTest, LoadingViewIsNotShownInTheTutorial)
{
    GamePlayer player(GamePlayer::Knows::Nothing);
    player.Wait(2);
    ASSERT_TRUE(GuideLogic::Instance().IsGuideActive());
    App::UI->OpenAsync<LoadingView>();
    player.Wait(0.1f);
    EXPECT_FALSE(App::UI->GetUI<LoadingView>());
}

TEST(LoadingTest, DisposeListenerIsCalledOnHideAndDestroy)
{
    Player player;
    int ends = 0;
    Ref<Node> node = Scene::Root().Add("node");
    node->Add<DisposeListener>()->OnDestroyed = [&] { ++ends; };
    player.Wait(0.1f);
    node->Hide();
    EXPECT_EQ(ends, 1);
    node->Show();
    // The node is shown again before this, so hiding and destroying add one call each.
    node->DestroyNow();
    EXPECT_EQ(ends, 2);
}

} // namespace
} // namespace game
