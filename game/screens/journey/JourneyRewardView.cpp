/*
 * Shows the contents of a gift and sends them to the player when claimed. OnEnter makes a node for
 * each reward and starts OpenGift, which brings in the claim button once the box is open. Claim
 * sends the reward first, then lets the nodes fly one after another, and closes the popup when all
 * have landed. _rewardItems links these steps: it is filled before the box opens and not changed
 * afterwards.
 */
#include "game/screens/journey/JourneyRewardView.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/player/EventDefines.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/journey/GiftBoxAniView.h"
#include "game/screens/journey/RewardItemView.h"

namespace game
{

static constexpr float TimeoutSeconds = 5; // a stuck animation must not block the player

void JourneyRewardView::OnEnter()
{
    Utility::UIButton::AddButtonListener(_claimButton, this, &JourneyRewardView::Claim);
    Ref<Node> item = Child("obj_reward");
    for (const auto& [type, count] : args.reward.GetRewardList())
    {
        _rewardItems.push_back({item->Copy(), type, count});
        _rewardItems.back().node->Get<RewardItemView>()->Init(type, count);
    }
    OpenGift();
}

Task JourneyRewardView::OpenGift()
{
    std::vector<Ref<UIPositionJsonPlayer>> pieces;
    for (const RewardItem& item : _rewardItems)
        pieces.push_back(item.node->Get<UIPositionJsonPlayer>());
    // Not awaited, so the background darkens while the box opens. The claim button waits for the
    // box, or for the timeout.
    Child("cg_mask")->FadeTo(1, 0.35f);
    co_await Any(Child<GiftBoxAniView>("cg_giftbox")->Open(args.giftFrom, pieces), Seconds(TimeoutSeconds));
    _claimButton->Show();
    _claimButton->FadeTo(1, 0.2f);
}

Task JourneyRewardView::Claim()
{
    constexpr float StartSeconds = 0.2f, IntervalSeconds = 0.16f, FadeSeconds = 0.35f;
    // A second tap would send the reward again.
    _claimButton->clickable = false;
    // Sent before any animation, so the player keeps the reward even if the popup is closed during
    // the flights.
    args.reward.SendReward();
    std::vector<Task> flights;
    float delay = StartSeconds;
    for (const RewardItem& item : _rewardItems)
    {
        flights.push_back(item.type == PropConfig::PropType::Coin ? FlyCoins(item, delay)
                                                                  : FlyProp(item, delay));
        // The items start 0.2, 0.36, 0.52 seconds after the tap, and so on. The background fades
        // when the first one leaves.
        delay += IntervalSeconds;
    }
    co_await Seconds(StartSeconds);
    for (const char* part : {"cg_mask", "cg_giftbox", "btn_claim"})
        Child(part)->FadeTo(0, FadeSeconds);
    co_await All(flights);
    App::UI->Close<JourneyRewardView>(args.callback);
}

// The coin bar doesn't count the coins before they land, unless the popup closes early.
Task JourneyRewardView::FlyCoins(RewardItem item, float delay)
{
    App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, item.count);
    // Sets the amount held back to 0 at the end of the flight, also if the task is destroyed
    // before that.
    Finally land([] { App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, 0); });
    co_await Seconds(delay);
    item.node->Hide();
    Future<bool> landed;
    // Without a coin bar there is nowhere to fly to, so the flight counts as landed at once.
    if (args.coins)
        args.coins->OpenRewardCoinFlyView(item.count, item.node->WorldPosition(), false,
                                          [landed] { landed(true); });
    else
        landed(true);
    co_await Any(landed, Seconds(TimeoutSeconds));
}

Task JourneyRewardView::FlyProp(RewardItem item, float delay)
{
    constexpr float SwellSeconds = 0.14f, SwollenScale = 1.25f;
    constexpr float FlySeconds = 0.48f, LastScale = 0.65f, PullBack = 0.06f; // fraction of the path
    co_await Seconds(delay);
    // The negative fraction gives a point behind the start: from y = 0 to y = 1000 the item first
    // backs off to -60 while it swells, then flies to the target.
    const Vec2 from = item.node->WorldPosition(), back = Lerp(from, args.propTarget, -PullBack);
    co_await All(item.node->ScaleTo(SwollenScale, SwellSeconds, OutSine),
                 item.node->MoveAlong({from, back}, SwellSeconds, InOutSine));
    co_await All(item.node->ScaleTo(LastScale, FlySeconds, InQuad),
                 item.node->MoveAlong({back, args.propTarget}, FlySeconds, InCubic));
    item.node->Hide();
    LogKit::Guard(
        [=] { App::Event->DispatchEvent(EventDefines::OnJourneyRewardArrive, item.type, item.count); });
}

} // namespace game
