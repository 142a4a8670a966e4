/*
 * Keeps one stored level, HasGetRewardLevel, up to which progress has been shown and gifts
 * handled. Init draws the bar for it. Refresh moves it towards the stage before the current one,
 * stop by stop: PlayStep animates the bar, OpenGift grants what is due, and only then is the new
 * level stored. The bubble runs beside this on its own task and shows the gift at
 * _bubbleRewardLevel, which ShowProgress sets.
 */
#include "game/screens/journey/JourneyRewardProgressView.h"

#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "engine/tree/Scene.h"
#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/JourneyLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/journey/JourneyRewardView.h"
#include "game/screens/journey/RewardItemView.h"
#include "game/screens/menu/MainBarView.h"
#include <algorithm>
#include <cmath>

namespace game
{

using LocalizationUtil::Translate;

JourneyRewardProgressView::JourneyRewardProgressView()
{
    Utility::UIButton::AddButtonListener(_gift, this, &JourneyRewardProgressView::ToggleBubble);
    auto isOn = [](const Ref<Node>& part, Vec2 world) { return part->Area().Contains(part->ToLocal(world)); };
    // A press on the gift is left to ToggleBubble. Hiding the bubble here too would flip
    // _isBubbleShown, and the toggle would then open it again.
    Scene::PointerPressed().Connect(this, [this, isOn](Pointer pointer) {
        if (_isBubbleShown && !isOn(_gift, pointer.at) && !isOn(Child("bubble"), pointer.at))
            _bubbleAnimation = HideBubble();
    });
}

// ---- The bar

void JourneyRewardProgressView::Init()
{
    int level = JourneyModel::HasGetRewardLevel();
    // Asks for level + 1, so that a player who stands exactly on a gift level sees the range to
    // the next gift and not the finished one.
    JourneyModel::RewardRange range = JourneyModel::Instance().GetStartAndTargetRewardLevel(level + 1);
    node.Show(range.target >= 0);
    if (range.target >= 0)
        ShowProgress(level, range);
}

void JourneyRewardProgressView::ShowProgress(int level, JourneyModel::RewardRange range)
{
    constexpr float MinWidth = 40; // the two round ends
    // With a range from 10 to 20 and level 13, done is 3 and length 10, so the bar gets 30% of its
    // full width. The target must lie above the start, as length is the divisor.
    const int done = level - range.start, length = range.target - range.start;
    Child("txt_process")->text = Translate("k_journey_reward_process", done, length);
    _bar->size.x = std::max(_fullWidth * float(done) / float(length), MinWidth);
    // With nothing done the bar is hidden, since MinWidth would otherwise look like progress.
    _bar->Show(done > 0);
    // Stores the new target and compares it with the old one: an open bubble still lists the
    // previous gift, so it closes.
    if (std::exchange(_bubbleRewardLevel, range.target) != range.target && _isBubbleShown)
        _bubbleAnimation = HideBubble();
}

// Where the progress bar stops next: at the next gift, or at the player's level if that comes first.
JourneyRewardProgressView::Stop JourneyRewardProgressView::GetNextRefreshLevel(int fromLevel, int level)
{
    // With gifts at 10 and 20 and the player's level at 14, a start from 3 gives {10, true}, and
    // from 10 gives {14, false}. A negative target means that no gift is left.
    int target = JourneyModel::Instance().GetStartAndTargetRewardLevel(fromLevel + 1).target;
    return target < 0 || target > level ? Stop{level, false} : Stop{target, true};
}

Task JourneyRewardProgressView::Refresh()
{
    if (JourneyModel::Instance().GetStartAndTargetRewardLevel(1).target < 0)
        co_return; // the gifts couldn't be loaded; the player gets them another time
    for (bool isFirst = true;; isFirst = false)
    {
        // Read again in each round, as the round before has stored a new level and the player's
        // stage may have changed during the animation.
        const int from = JourneyModel::HasGetRewardLevel(), level = JourneyLogic::CurrentStage() - 1;
        if (from >= level)
            co_return;
        Stop stop = GetNextRefreshLevel(from, level);
        // Looks one stop ahead. With gifts at 10 and 20 and level 25, the gift at 10 is granted
        // silently, as 20 follows, and the one at 20 is opened. Only the first step and the one
        // that reaches the level are animated.
        bool isOpened = stop.isGift && !GetNextRefreshLevel(stop.level, level).isGift;
        co_await PlayStep(stop, isFirst || stop.level >= level, isOpened);
        // Stored after the step, so an interrupted step is repeated next time. CheckCanGetReward
        // then decides whether its gift is still due. Init switches the bar to the range that
        // follows.
        JourneyModel::SetHasGetRewardLevel(stop.level);
        Init();
    }
}

Task JourneyRewardProgressView::PlayStep(Stop stop, bool isAnimated, bool isOpened)
{
    constexpr float GrowSeconds = 1;
    // Uses the stop's own level, without the + 1 of Init, so that the bar fills up to the gift
    // before the next range begins.
    JourneyModel::RewardRange range = JourneyModel::Instance().GetStartAndTargetRewardLevel(stop.level);
    if (range.target < 0)
        co_return node.Hide();
    Ref<Node> mask = Child("obj_mask");
    mask->Show(stop.isGift); // blocks input until the gift is opened
    // Runs however the coroutine ends, also if it is destroyed halfway. The mask may be gone by
    // then, hence the test.
    Finally unblock([mask] {
        if (mask)
            mask->Hide();
    });
    const Vec2 oldSize = _bar->size;
    ShowProgress(stop.level, range);
    if (isAnimated)
    {
        // ShowProgress has already set the final width and text. This puts the old width back and
        // keeps the final one as the goal of the animation.
        const Vec2 newSize = std::exchange(_bar->size, oldSize);
        co_await _bar->AnimateMember(&Node::size, newSize, GrowSeconds, OutCubic);
    }
    if (stop.isGift)
        co_await OpenGift(JourneyModel::Instance().GetLevelRewardData(stop.level), isOpened);
}

Task JourneyRewardProgressView::OpenGift(const JourneyLevelRewardData* reward, bool isOpened)
{
    if (!reward || !reward->CheckCanGetReward())
        co_return;
    if (!isOpened)
        co_return reward->SendReward();
    // Completed by the popup's callback, so that Refresh doesn't go on before the popup has
    // closed. The popup sends the reward itself; if it can't be opened, the reward is sent here.
    Future<bool> isGone;
    Ref<CoinBarView> coins = node.GetInAncestors<MainBarView>()->node.Child<CoinBarView>("obj_coin");
    auto popup = co_await App::UI->OpenAsync<JourneyRewardView>({.reward = *reward,
                                                                 .giftFrom = _gift->WorldPosition(),
                                                                 .propTarget = propTarget,
                                                                 .coins = coins,
                                                                 .callback = [isGone] { isGone(true); }});
    if (popup)
        co_await isGone;
    else
        reward->SendReward();
}

// ---- The bubble that shows what is in the gift

void JourneyRewardProgressView::ToggleBubble()
{
    _bubbleAnimation = _isBubbleShown ? HideBubble() : ShowBubble();
}

// Fills the bubble with copies of its hidden children: _item for each reward, _plus between two.
void JourneyRewardProgressView::FillBubble()
{
    Ref<Node> bubble = Child("bubble");
    for (const Ref<Node>& old : bubble->Children())
        if (old != _item && old != _plus)
            old->Destroy();
    for (const auto& [type, count] :
         JourneyModel::Instance().GetLevelRewardData(_bubbleRewardLevel)->GetRewardList())
    {
        // The two hidden templates are children as well, so more than two means that an entry
        // already stands before this one. Three rewards give item, plus, item, plus, item.
        if (bubble->Children().size() > 2)
            _plus->Copy()->Show();
        Ref<Node> entry = _item->Copy();
        entry->name = Format("RewardItem_{0}", type);
        entry->Get<RewardItemView>()->Init(type, count);
        entry->Show();
    }
    // The width read below is only right once the new entries are laid out.
    bubble->LayOutNow();
    constexpr float Margin = 36;
    float toEdge = Scene::Root().Area().max.x - std::abs(_gift->WorldPosition().x);
    // Shifts the bubble left if it would come closer than Margin to the edge. With 140 to the edge
    // and a width of 300, x is 140 - 36 - 150 = -46; with enough room it stays 0.
    bubble->position.x = std::min(toEdge - Margin - bubble->Area().Size().x / 2, 0.f);
}

Task JourneyRewardProgressView::ShowBubble()
{
    // FillBubble uses this data without a test, so the check has to come first.
    if (!JourneyModel::Instance().GetLevelRewardData(_bubbleRewardLevel))
        co_return;
    _isBubbleShown = true;
    // A bubble that is still shrinking grows again from its current scale instead of jumping to 0.
    if (!_bubble->Shown())
        _bubble->scale = 0;
    _bubble->Show();
    FillBubble();
    co_await _bubble->ScaleTo(1, 0.25f, Overshoot(1.15f));
}

Task JourneyRewardProgressView::HideBubble()
{
    // Cleared before the animation, so that a tap while the bubble shrinks opens it again.
    _isBubbleShown = false;
    co_await _bubble->ScaleTo(0, 0.15f, InQuad);
    _bubble->Hide();
}

} // namespace game
