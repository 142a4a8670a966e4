#include "sdk/uikit/dialogs/PopupUtils.h"
#include "uikit/KitPlayer.h"

namespace game
{
namespace
{

struct PopupsTest : testing::Test
{
    KitPlayer player;
};

TEST_F(PopupsTest, FiveStarsCountAfterAMomentAndOnlyOnce)
{
    auto popup = sdk::RatingController::Show(player.top);
    std::vector<std::string> answers;
    popup->rated.Connect(popup,
                         [&](int stars, std::string text) { answers.push_back(ToText(stars) + text); });
    player.Wait(0.1f);
    player.Tap("node_rating/stars/star_5");
    player.Tap("node_rating/stars/star_2");
    player.Wait(1);
    EXPECT_TRUE(answers.empty());

    player.Tap("input_msg");
    Scene::Type("More fish");
    player.Tap("btn_submit");
    player.Wait(1);
    EXPECT_EQ(answers, std::vector<std::string>{"2More fish"});
    EXPECT_TRUE(player.Sees("node_thanks"));
}

TEST_F(PopupsTest, ARatingIsAnsweredOnceThePlayerHasClosedIt)
{
    auto answer = sdk::PopupUtils::Popups().ShowRating({.TitleText = "Stars?", .IconStarOff = "white"});
    player.Wait(0.1f);
    EXPECT_EQ(Scene::Root().Child("node_low_star/stars/star_3/off")->sprite, "white");
    EXPECT_EQ(player.Read("node_rating/txt_title"), "Stars?");
    player.Tap("node_rating/stars/star_5");
    player.Wait(1);
    EXPECT_FALSE(answer.Result());
    player.Tap("btn_ok");
    player.Wait(0.1f);
    ASSERT_TRUE(answer.Result());
    EXPECT_EQ(answer.Result()->star, 5);
    EXPECT_FALSE(player.Sees("kivo_ui_root")); // the dimmed background is gone as well
}

TEST_F(PopupsTest, ADialogHasOneAnswer)
{
    auto dialog = sdk::DialogView::Show({.Parent = player.top,
                                         .Title = "Again?",
                                         .Positive = {.actionKey = "Yes"},
                                         .Negative = {.actionKey = "No"}});
    const Future<sdk::DialogResult> answer = dialog->Answer;
    player.Wait(0.1f);
    player.Tap("btn_positive");
    player.Tap("btn_negative");
    EXPECT_EQ(answer.Result(), sdk::DialogResult::Positive);
    player.Wait(0.5f); // until the sounds of the taps are loaded
}

TEST_F(PopupsTest, ADialogThatIsClosedOrTakenAwayIsIgnored)
{
    auto show = [](bool canClose) {
        return sdk::PopupUtils::Popups().ShowDialog(
            {.Title = "Ready", .Positive = {.actionKey = "OK"}, .CanClose = canClose});
    };
    Future<sdk::DialogResult> closed = show(true);
    player.Wait(0.1f);
    EXPECT_FALSE(Scene::Root().FindChild("btn_negative"));
    Scene::BackKey()();
    player.Wait(0.1f);
    EXPECT_EQ(closed.Result(), sdk::DialogResult::Ignore);

    Future<sdk::DialogResult> open = show(false);
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("btn_close"));
    Scene::BackKey()();
    player.Wait(0.1f);
    EXPECT_FALSE(open.Result());
    Scene::Root().Child("kivo_ui_root")->Destroy();
    player.Wait(0.1f);
    EXPECT_EQ(open.Result(), sdk::DialogResult::Ignore);
}

} // namespace
} // namespace game
