/*
 * Checks when the game asks for a rating or for the notification permission, and what each answer
 * leads to. The fixture registers fakes of the two platform services, which count their calls.
 * ClearStages and PassDays move the cleared stages and the clock, on which the schedules depend,
 * without a board being played. The tests then either start a stage and look at what appears, or
 * ask RatingManager and PermissionManager directly.
 */
#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "framework/ui/UIKit.h"
#include "game/flow/PermissionManager.h"
#include "game/flow/RatingManager.h"
#include "game/player/PrefsDefines.h"
#include "game/player/RemoteConfigManager.h"
#include "game/player/reports/StatisticsManager.h"
#include "game/screens/menu/NotificationRequestView.h"
#include "game/screens/menu/RatingView.h"
#include "screens/ScreenPlayer.h"
#include "sdk/core/consent/NotificationManager.h"
#include "sdk/core/device/StoreReview.h"
#include "sdk/core/start/PlatformServices.h"

namespace game
{
namespace
{

// Simulates a player who denies the notification permission.
struct FakeNotificationAgent : sdk::INotificationAgent, engine::Service
{
    int requestCount = 0;
    // Answers both Status and Request, so a test that needs another player changes it before the
    // first check.
    std::string status = "denied";

    std::string Status() override { return status; }
    Future<std::string> Request() override
    {
        ++requestCount;
        co_return status;
    }
};

// Counts the review requests that reach the store. A text in error makes them fail.
struct FakeStoreReview : sdk::IStoreReview, engine::Service
{
    int requestCount = 0;
    std::string error;

    Future<std::string> RequestReview() override
    {
        ++requestCount;
        co_return error;
    }
};

struct RequestsTest : testing::Test
{
    RequestsTest()
    {
        player.Wait(0.5f);
        sdk::PlatformServices::Register<sdk::INotificationAgent>(notifications);
        sdk::PlatformServices::Register<sdk::IStoreReview>(store);
    }

    void ClearStages(int count)
    {
        for (int i = 0; i < count; ++i)
            StatisticsManager::UpdateBPlay();
    }
    // The factor is a long long because the product soon leaves the range of int: 100 days are
    // 8,640,000,000 ms.
    void PassDays(int days) { Clock::SetUnixMs(Clock::UnixMs() + days * 86'400'000LL); }

    // Starts a stage. Returns the request that appears with it, or an empty string.
    std::string StartStage()
    {
        const int requestCount = notifications->requestCount;
        player.Begin(ENumGameStyle::Classic);
        player.Wait(0.5f);
        // The system dialog has no view in the game's UI, so only the raised count reveals it.
        // This must be checked before the top view is named.
        if (notifications->requestCount > requestCount)
            return "system dialog";
        const std::string top = App::UI->GetTopUI()->node.name;
        return top == "GameSceneView" ? "" : top;
    }

    ScreenPlayer player;
    std::shared_ptr<FakeNotificationAgent> notifications = std::make_shared<FakeNotificationAgent>();
    std::shared_ptr<FakeStoreReview> store = std::make_shared<FakeStoreReview>();
};

TEST_F(RequestsTest, RatingAndPermissionRequestsFollowTheirSchedule)
{
    for (const char* prop : {"Hint", "Undo", "Hammer", "Shuffle"}) // popups about new props would come first
        App::LocalStorage->SetData(Format(PrefsDefines::UnlockProp, prop), true);
    std::string requests;
    // Two stages a day make the cleared count 2 * (day - 1) + stage, so the first stage of day 4
    // is the 7th. PassDays runs after both stages of a day.
    for (int day = 1; day <= 10; ++day, PassDays(1))
        for (int stage = 1; stage <= 2; ++stage)
        {
            ClearStages(1);
            if (std::string request = StartStage(); !request.empty())
                requests += Format("day {0}, {1} cleared: {2}\n", day, StatisticsManager::BPlay(), request);
            // Leaves whatever is open. Each button is looked for only after the tap on the one
            // before, and skipped if it is not there.
            for (const char* button : {"btn_close", "btn_Continue", "btn_green_bg"})
                if (player.Sees(button))
                    player.Tap(button);
            player.Wait(0.5f);
        }
    EXPECT_EQ(requests, "day 2, 4 cleared: system dialog\n"
                        "day 4, 7 cleared: RatingView\n"
                        "day 9, 17 cleared: NotificationRequestView\n");
}

TEST_F(RequestsTest, FewStarsOpenAMailAndFiveTheStore)
{
    ClearStages(7);
    ASSERT_TRUE(RatingManager::Instance().ShowRating());
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_1");
    player.Wait(0.5f);
    player.Tap("input_msg");
    Scene::Type("Too wet");
    player.Tap("btn_submit");
    player.Wait(0.5f);
    EXPECT_NE(ThisDevice().openedLink.find("Too%20wet"), std::string::npos) << ThisDevice().openedLink;
    player.Tap("btn_ok");
    // Longer than the delay after which five stars reach the store further down, so a wrong
    // request would have been counted by now.
    player.Wait(5);
    EXPECT_EQ(store->requestCount, 0);

    EXPECT_FALSE(RatingManager::Instance().ShowRating());
    // Asking again takes both time and stages: after 7 days two more cleared stages are too few,
    // the third is enough.
    PassDays(7);
    ClearStages(2);
    EXPECT_FALSE(RatingManager::Instance().ShowRating());
    ClearStages(1);
    EXPECT_TRUE(RatingManager::Instance().ShowRating());
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_5");
    player.Wait(1);
    player.Tap("btn_ok");
    player.Wait(1);
    // The store is not asked at once but between one and four seconds after the tap on OK.
    EXPECT_EQ(store->requestCount, 0);
    player.Wait(3);
    EXPECT_EQ(store->requestCount, 1);

    // Once the store was asked successfully, neither time nor stages bring the popup back, and
    // even ForceRating refuses.
    PassDays(100);
    ClearStages(100);
    EXPECT_FALSE(RatingManager::Instance().ShowRating());
    EXPECT_FALSE(RatingManager::Instance().ForceRating());
}

TEST_F(RequestsTest, ClosingThePopupSubmitsNothing)
{
    // ForceRating does not wait for the schedule: no stage has been cleared here.
    ASSERT_TRUE(RatingManager::Instance().ForceRating());
    player.Wait(0.5f);
    player.Tap("node_rating/stars/star_5");
    player.Wait(0.2f);
    player.Tap("RatingView/card/kivo_rating/btn_close");
    player.Wait(5);
    EXPECT_EQ(store->requestCount, 0);
    EXPECT_FALSE(App::UI->GetUI<RatingView>());
    // The chosen star was never submitted, so the default of 0 must come back.
    EXPECT_EQ(App::LocalStorage->GetData(PrefsDefines::RatingStarNum, 0), 0);
}

TEST_F(RequestsTest, FailedStoreReviewIsNotCountedAsShown)
{
    store->error = "no network";
    RatingManager::Instance().ProcessResult(5, "");
    player.Wait(5);
    EXPECT_EQ(store->requestCount, 1);
    PassDays(100);
    ClearStages(100);
    // The answer itself ends the scheduled popup, but as the store failed, a forced one stays
    // possible.
    EXPECT_FALSE(RatingManager::Instance().ShowRating());
    EXPECT_TRUE(RatingManager::Instance().ForceRating());
}

TEST_F(RequestsTest, NoRatingRequestWithoutItsRemoteConfig)
{
    ClearStages(100);
    // The 100 stages would be enough for a request, so only the emptied config can prevent it.
    RemoteConfigManager::Instance().rateUs = {};
    EXPECT_FALSE(RatingManager::Instance().ShowRating());
}

TEST_F(RequestsTest, NoPermissionRequestAfterTheSecondRefusal)
{
    PermissionManager& permission = PermissionManager::Instance();
    // The return value does not tell a system dialog from the game's own explanation, so the view
    // is looked for once it had time to open.
    auto isExplained = [&] {
        permission.CheckNotificationPermission();
        player.Wait(0.5f);
        return bool(App::UI->GetUI<NotificationRequestView>());
    };
    ClearStages(3);
    EXPECT_FALSE(permission.CheckNotificationPermission());
    ClearStages(1);
    // The first request goes straight to the system dialog, which the fake refuses. Later ones are
    // explained in a view first.
    EXPECT_TRUE(permission.CheckNotificationPermission());
    // After a refusal four more stages are not enough, as 7 days must pass too. The steps after
    // the next refusal show the reverse: the days have passed, but the fourth stage is missing.
    ClearStages(4);
    EXPECT_FALSE(isExplained());
    PassDays(7);
    EXPECT_TRUE(isExplained());
    player.Tap("btn_close"); // declines
    player.Wait(0.5f);
    PassDays(7);
    ClearStages(3);
    EXPECT_FALSE(isExplained());
    ClearStages(1);
    EXPECT_TRUE(isExplained());
    player.Tap("btn_ok");
    player.Wait(0.5f);
    // One request came from the first check and one from agreeing in the view. After this second
    // refusal the game stops asking.
    EXPECT_EQ(notifications->requestCount, 2);
    EXPECT_FALSE(App::UI->GetUI<NotificationRequestView>());

    PassDays(100);
    ClearStages(100);
    EXPECT_FALSE(isExplained());
}

TEST_F(RequestsTest, NoPermissionRequestOnceGranted)
{
    notifications->status = "granted";
    ClearStages(100);
    EXPECT_FALSE(PermissionManager::Instance().CheckNotificationPermission());
}

} // namespace
} // namespace game
