/*
 * Drives dialogs, the rating popup and toasts with simulated taps, typing and the back key, and
 * checks what they answer and what stays on the screen. A popup is opened through
 * PopupUtils::Popups(), which keeps it below the node kivo_ui_root, or by a Show function, mostly
 * with a parent of the test's choice. The answer arrives in a future or by signals. Slides, delays
 * and closing take time, so the length of each wait matters: a short one catches a popup in the
 * middle of a change, a long one sees the outcome.
 */
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "sdk/uikit/dialogs/KivoUIRoot.h"
#include "sdk/uikit/dialogs/PopupUtils.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/settings/SettingPage.h"
#include "sdk/uikit/widgets/DragManipulator.h"
#include "uikit/KitPlayer.h"
#include <cstring>

namespace game
{
namespace
{

struct PopupsTest : testing::Test
{
    KitPlayer player;
};

TEST_F(PopupsTest, FiveStarsCanBeChangedForHalfASecond)
{
    auto popup = sdk::RatingController::Show(player.top);
    std::vector<std::string> answers;
    // Joins the stars and the comment into one entry, so two stars with "More fish" give "2More
    // fish", and a second report would show as a second entry.
    popup->rated.Connect(popup,
                         [&](int stars, std::string text) { answers.push_back(ToText(stars) + text); });
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_5");
    player.Tap("node_rating/stars/star_2");
    // Longer than the half second after which five stars would be reported. Nothing may have
    // arrived: the tap on the second star has revoked the five, and two stars wait for the submit
    // button.
    player.Wait(1);
    EXPECT_TRUE(answers.empty());

    player.Tap("input_msg");
    Scene::Type("More fish");
    player.Tap("btn_submit");
    player.Wait(1);
    EXPECT_EQ(answers, std::vector<std::string>{"2More fish"});
    EXPECT_TRUE(player.Sees("node_thanks"));
}

TEST_F(PopupsTest, FiveStarsWithACommentAreReportedOnce)
{
    auto popup = sdk::RatingController::Show(player.top);
    std::vector<std::string> answers;
    popup->rated.Connect(popup,
                         [&](int stars, std::string text) { answers.push_back(ToText(stars) + text); });
    player.Wait(0.5f);
    // Four stars still lead to the panel that asks for a comment. It has a row of stars of its
    // own, where the rating is raised to five below.
    player.Tap("node_rating/stars/star_4");
    player.Wait(0.5f);
    player.Tap("input_msg");
    Scene::Type("Hello");
    player.Tap("node_low_star/stars/star_5");
    player.Tap("btn_submit");
    // Leaves time for a delayed report of the five stars, which would add a second entry to the
    // one from the button.
    player.Wait(1);
    EXPECT_EQ(answers, std::vector<std::string>{"5Hello"});
}

TEST_F(PopupsTest, TheFieldForACommentAppearsAtOnce)
{
    auto popup = sdk::RatingController::Show(player.top);
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_2");
    // One frame at 60 frames per second. The panel has to be opaque and the popup as high as the
    // panel by then.
    player.Wait(1 / 60.f);
    const float height = popup->node.size.y;
    EXPECT_EQ(popup->node.Child("node_low_star")->alpha, 1);
    EXPECT_EQ(height, popup->node.Child("node_low_star")->Area().Size().y);
    player.Wait(0.5f);
    // The same height half a second later rules out that the popup was still growing.
    EXPECT_EQ(popup->node.size.y, height);
}

TEST_F(PopupsTest, ShowRatingReturnsWhileThePopupSaysThanks)
{
    auto answer = sdk::PopupUtils::Popups().ShowRating({.TitleText = "Stars?", .IconStarOff = "white"});
    const Ref<Node> popup = Scene::Root().Child("kivo_rating");
    // Read before any wait, so this is the start of the slide, 1170 units below the final place at
    // 0.
    EXPECT_EQ(popup->position, (Vec2{0, -1170})) << "it slides in";
    player.Wait(0.5f);
    EXPECT_EQ(popup->position, Vec2());
    EXPECT_EQ(Scene::Root().Child("node_low_star/stars/star_3/off")->sprite, "white");
    EXPECT_EQ(player.Read("node_rating/txt_title"), "Stars?");
    player.Tap("node_rating/stars/star_5");
    player.Wait(1);
    // The result is empty until the popup answers, and the next line dereferences it, so the test
    // has to stop here if there is none.
    ASSERT_TRUE(answer.Result());
    EXPECT_EQ(answer.Result()->star, 5);
    // The answer is already there while the thanks are on the screen. Only the tap on the OK
    // button then closes the popup.
    EXPECT_TRUE(player.Sees("node_thanks"));
    player.Tap("btn_ok");
    player.Wait(0.4f);
    EXPECT_FALSE(player.Sees("kivo_ui_root")); // the dimmed background is gone as well
}

TEST_F(PopupsTest, ClosingRightAfterFiveStarsIsNoRating)
{
    auto answer = sdk::PopupUtils::Popups().ShowRating({});
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_5");
    // Shorter than the half second in which five stars can still be changed, so the rating is
    // pending when the popup closes.
    player.Wait(0.3f);
    player.Tap("btn_close");
    player.Wait(0.5f);
    ASSERT_TRUE(answer.Result());
    // The future is completed in this case too, or a caller would wait forever; 0 stars stand for
    // no rating.
    EXPECT_EQ(answer.Result()->star, 0);
}

TEST_F(PopupsTest, AClosingPopupTakesNoRating)
{
    auto popup = sdk::RatingController::Show(player.top);
    int rated = 0, closed = 0;
    // The handlers are tied to player.top instead of the popup, which is gone by the end, and they
    // count so that a repeated signal would show.
    popup->rated.Connect(player.top, [&] { ++rated; });
    popup->closed.Connect(player.top, [&] { ++closed; });
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_1");
    player.Wait(0.1f);
    // This starts the closing. The two taps after it follow without a wait, while the popup still
    // exists, and must neither rate nor close it a second time.
    player.Tap("btn_close");
    player.Tap("btn_submit");
    player.Tap("btn_close");
    player.Wait(0.5f);
    EXPECT_FALSE(popup) << "it destroys itself";
    EXPECT_EQ(rated, 0);
    EXPECT_EQ(closed, 1);
}

TEST_F(PopupsTest, AClosingPopupKeepsItsPanel)
{
    sdk::RatingController::Show(player.top);
    player.Wait(0.5f);
    player.Tap("btn_close");
    // Two stars would normally exchange the panel for node_low_star. The popup is already closing,
    // so it has to keep the panel it shows.
    player.Tap("node_rating/stars/star_2");
    EXPECT_TRUE(player.Sees("node_rating"));
    EXPECT_FALSE(player.Sees("node_low_star"));
    player.Wait(0.5f); // until the sound of the tap is loaded
}

TEST_F(PopupsTest, AnAppCanHaveStarsOfItsOwn)
{
    // The row of stars works without a rating popup around it: the template brings its own
    // UIRatingStars component, and the handler reads the new value from that.
    auto stars = player.top->AddTemplate("Resources/rating/rating_stars")->Get<sdk::UIRatingStars>();
    int shown = 0;
    stars->OnValueChanged.Connect(player.top, [&] { shown = stars->GetValue(); });
    player.Wait(0.1f);
    player.Tap("star_3");
    EXPECT_EQ(shown, 3);
    // A value of 3 lights the third star but not the fourth.
    EXPECT_TRUE(player.Sees("star_3/on"));
    EXPECT_FALSE(player.Sees("star_4/on"));
}

TEST_F(PopupsTest, OnlyTheFirstAnswerCounts)
{
    auto dialog = sdk::DialogView::Show({.Parent = player.top,
                                         .Title = "Again?",
                                         .Positive = {.actionKey = "Yes"},
                                         .Negative = {.actionKey = "No"}});
    // A copy of the future, so the answer can be read whatever becomes of the dialog.
    const Future<sdk::DialogResult> answer = dialog->Answer;
    player.Wait(0.1f);
    player.Tap("btn_positive");
    // Comes without a wait after the first tap. The answer must stay Positive although the other
    // button is tapped too.
    player.Tap("btn_negative");
    EXPECT_EQ(answer.Result(), sdk::DialogResult::Positive);
    player.Wait(0.5f); // until the sounds of the taps are loaded
}

TEST_F(PopupsTest, ClosingOrDestroyingADialogAnswersIgnore)
{
    auto show = [](bool canClose) {
        return sdk::PopupUtils::Popups().ShowDialog(
            {.Title = "Ready", .Positive = {.actionKey = "OK"}, .CanClose = canClose});
    };
    Future<sdk::DialogResult> closed = show(true);
    player.Wait(0.1f);
    // No text for a negative button was given, so there is none to find.
    EXPECT_FALSE(Scene::Root().FindChild("btn_negative"));
    Scene::PressBackKey();
    player.Wait(0.1f);
    EXPECT_EQ(closed.Result(), sdk::DialogResult::Ignore);

    Future<sdk::DialogResult> open = show(false);
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("btn_close"));
    // With CanClose off the back key is no way out either, so the future has to stay empty until
    // the dialog is destroyed.
    Scene::PressBackKey();
    player.Wait(0.1f);
    EXPECT_FALSE(open.Result());
    // Takes the dialog along with it. Code that awaits the answer must still be able to go on, so
    // the future ends with Ignore.
    Scene::Root().Child("kivo_ui_root")->Destroy();
    player.Wait(0.1f);
    EXPECT_EQ(open.Result(), sdk::DialogResult::Ignore);
}

// A page that has closed while its dialog is open can't close that.
TEST_F(PopupsTest, ADialogClosesAlthoughItsPageIsGone)
{
    struct Page : Component
    {
        // Runs up to the co_await as soon as it is called, which opens the dialog, and is
        // suspended there when the page is destroyed. Nothing in this coroutine can close the
        // dialog after that, so the tap on the button must be enough.
        Task Ask() { co_await sdk::PopupUtils::Popups().ShowDialog({.Positive = {.actionKey = "OK"}}); }
    };
    Ref<Node> page = player.top->Add("page");
    page->Add<Page>()->Ask();
    page->Destroy();
    player.Wait(0.1f);
    player.Tap("btn_positive");
    player.Wait(0.5f);
    EXPECT_FALSE(player.Sees("kivo_ui_root"));
}

TEST_F(PopupsTest, DialogsFitIntoTheSafeAreaAboveAFreeStrip)
{
    sdk::DialogView::Show({.Parent = player.top, .Title = "Sure?", .Positive = {.actionKey = "Yes"}});
    Ref<Node> dialog = player.top->Child("kivo_dialog");
    player.Wait(0.1f);
    ThisDevice().safeArea = {.bottom = 40, .top = 100};
    player.Wait(0.1f);
    // This is 96 / 2 = 48 units above the center. The inset at the bottom raises the dialog by
    // half its size, and the one at the top lowers it in the same way.
    EXPECT_EQ(dialog->position, (Vec2{0, (156 + 40 - 100) / 2}));
    EXPECT_EQ(dialog->scale, 1);
    ThisDevice().pixels = {1080, 1080}; // the canvas is as high as before
    dialog->Child("illustration")->Show();
    // More than the screen can hold, so the dialog can no longer keep its scale of 1.
    dialog->Child("illustration")->size.y = 2000;
    player.Wait(0.1f);
    // The insets are in pixels but the canvas is in units, so their sum, 40 + 100 = 140, is
    // converted below. WorldArea includes the scale, which is why it shows the shrunken height.
    const float canvas = ThisDevice().CanvasSize().y, unit = ThisDevice().UnitsPerPixel();
    EXPECT_NEAR(dialog->WorldArea().Size().y, canvas - 140 * unit - 284, 1);
}

TEST_F(PopupsTest, OnlyTheTopDialogCanBeAnswered)
{
    sdk::PopupDelegate& popups = sdk::PopupUtils::Popups();
    auto lower = popups.ShowDialog({.Title = "First",
                                    .SubTitle = "It is the larger one",
                                    .Summary = "Its buttons are below those of the second",
                                    .Positive = {.actionKey = "Yes"},
                                    .Negative = {.actionKey = "No"}});
    auto upper = popups.ShowDialog({.Title = "Second", .Positive = {.actionKey = "OK"}});
    player.Wait(0.1f);
    // The second dialog has no negative button, so this name can only mean the one of the first.
    const Ref<Node> no = Scene::Root().Child("btn_negative");
    // The middle of the button must belong to the mask, so a tap there can't reach the lower
    // dialog.
    EXPECT_EQ(Scene::HitTest(no->ToWorld(no->Area().Center())), Scene::Root().Child("img_mask"));
    // Each press answers one dialog, the top one first. The common root may go only when the
    // second press has closed the last of them.
    Scene::PressBackKey();
    player.Wait(0.1f);
    EXPECT_TRUE(upper.Result());
    EXPECT_FALSE(lower.Result());
    Scene::PressBackKey();
    player.Wait(0.1f);
    EXPECT_TRUE(lower.Result());
    EXPECT_FALSE(player.Sees("kivo_ui_root"));
}

TEST_F(PopupsTest, BackKeyReachesNoScreenBelowAPopup)
{
    int reached = 0;
    Scene::Root().backKey.Connect(player.top, [&] { ++reached; }); // as UIKit does for the screens
    auto dialog = sdk::PopupUtils::Popups().ShowDialog({.Title = "Ready", .Positive = {.actionKey = "OK"}});
    player.Wait(0.1f);
    Scene::PressBackKey();
    EXPECT_TRUE(dialog.Result());

    auto rating = sdk::PopupUtils::Popups().ShowRating({});
    player.Wait(0.5f);
    Scene::PressBackKey();
    player.Wait(0.5f);
    EXPECT_TRUE(rating.Result());

    auto small = sdk::DialogView::Show({.Parent = player.top, .Title = "Below", .CanClose = false});
    small->node.position.y = -800; // doesn't cover the center of the screen
    player.Wait(0.1f);
    Scene::PressBackKey();
    // A dialog that can't be closed gives no answer, yet it must not pass the key on; the count
    // below would show that.
    EXPECT_FALSE(small->Answer.Result());
    small->node.Destroy();

    Ref<Node> custom = sdk::KivoUIRoot::PopUpNode()->Add("custom"); // has no use for the key
    player.Wait(0.1f);
    Scene::PressBackKey();
    // The key was pressed four times by now: for the dialog, the rating, the small dialog and the
    // bare node. Each of them has kept it from the handler of the root.
    EXPECT_EQ(reached, 0);
    // With this node the last popup is gone, so after a short wait the fifth press gets through.
    custom->Destroy();
    player.Wait(0.1f);
    Scene::PressBackKey();
    EXPECT_EQ(reached, 1);
}

TEST_F(PopupsTest, ASmallWindowAboveADialogLeavesItTheBackKey)
{
    auto answer = sdk::PopupUtils::Popups().ShowDialog({.Title = "Sure?", .Positive = {.actionKey = "OK"}});
    player.Wait(0.1f);
    Ref<Node> window = Scene::Root().Add("window"), dialog = Scene::Root().Child("kivo_dialog");
    window->layer = "NotifyLayer";
    window->size = {200, 200};
    window->Add<sdk::DragManipulator>();
    // The window lies over the middle of the dialog and in another layer. It is no popup, though,
    // so the key must still answer the dialog.
    window->SetWorldPosition(dialog->ToWorld(dialog->Area().Center()));
    player.Wait(0.1f);
    Scene::PressBackKey();
    player.Wait(0.1f);
    EXPECT_TRUE(answer.Result());
}

TEST_F(PopupsTest, AnOwnDialogKeepsTheSpaceBelowItsButtons)
{
    TemporaryFolder app;
    // The template builds on the kit's dialog and changes nothing but the padding. The second of
    // the four numbers is the one at the bottom, as the check below shows.
    Files::Write(app.path + "/Resources/own_dialog.json",
                 R"({"use": "Resources/dialog/kivo_dialog", "layout": {"padding": [60, 300, 60, 100]}})");
    Assets::AddFolder(app.path);
    auto dialog = sdk::DialogView::Show(
        {.Path = "own_dialog", .Positive = {.actionKey = "Yes"}, .Negative = {.actionKey = "No"}});
    EXPECT_EQ(dialog->node.layout.padding.bottom, 300);
}

TEST_F(PopupsTest, PopupsThatCannotBeShownEndAtOnce)
{
    // The results are read without a wait, so the futures have to be complete when the calls
    // return.
    for (const char* path : {"dialog/none", "widgets/kivo_button"}) // the second one is no dialog
        EXPECT_EQ(sdk::PopupUtils::Popups().ShowDialog({.Path = path}).Result(), sdk::DialogResult::Ignore);
    EXPECT_EQ(sdk::RatingController::ShowAsync({}).Result()->star, 0);
    EXPECT_FALSE(sdk::SettingPage::Create({}));
    // Four calls fail but five errors are logged, so at least one call reports more than one.
    EXPECT_EQ(player.Errors().size(), 5u);
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("kivo_ui_root")); // it would cover the screen
}

TEST_F(PopupsTest, PopupsWhoseTemplateLacksAPartAreRemoved)
{
    TemporaryFolder app; // with its own versions of the kit's templates
    for (const auto& [path, part] : {std::pair("Resources/dialog/kivo_dialog.json", "txt_summary"),
                                     {"Resources/rating/kivo_rating.json", "hint"}})
    {
        // Reads the kit's version, since the folder is added only after the loop. Just the first
        // occurrence of the part is renamed, and it must exist: replace throws if find has no
        // match.
        std::string text = Assets::Bytes(path);
        text.replace(text.find(part), std::strlen(part), "txt_own");
        Files::Write(app.path + "/" + path, text);
    }
    Assets::AddFolder(app.path);
    // The dialog reports the missing part to its caller as an exception. The rating below must not
    // throw, and the two calls together leave a single logged error and no popup root.
    EXPECT_ANY_THROW(sdk::PopupUtils::Popups().ShowDialog({.Title = "Sure?"}));
    sdk::PopupUtils::Popups().ShowRating({.PlaceholderText = "Why?"});
    player.Wait(0.1f);
    EXPECT_FALSE(player.Sees("kivo_ui_root"));
    EXPECT_EQ(player.Errors().size(), 1u);
}

TEST_F(PopupsTest, AToastReplacesThePreviousOne)
{
    sdk::PopupUtils::SetPopupDelegate(nullptr); // the kit's own toasts
    for (const char* message : {"Saved", "Sent"})
        sdk::PopupUtils::Popups().ShowToast(message, 1);
    // The first toast would still be on the screen now, as each lasts one second. Reading "Sent"
    // proves that the second one has not been queued behind it, and after 1.5 seconds in all
    // nothing may be left.
    player.Wait(0.5f);
    EXPECT_EQ(player.Read("toast/txt_tip"), "Sent");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("toast"));
}

} // namespace
} // namespace game
