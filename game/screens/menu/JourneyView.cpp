#include "game/screens/menu/JourneyView.h"

#include "engine/host/Device.h"
#include "engine/tasks/Finally.h"
#include "engine/tasks/Future.h"
#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "game/flow/GameLogic.h"
#include "game/flow/JourneyLogic.h"
#include "game/flow/JourneyModel.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/screens/coins/CoinBarView.h"
#include "game/screens/journey/DifficultyStyle.h"
#include "game/screens/journey/JourneyLeaf.h"
#include "game/screens/journey/JourneyRewardProgressView.h"
#include "game/screens/menu/MainBarView.h"
#include <algorithm>

namespace game
{

using LocalizationUtil::Translate;

JourneyView::JourneyView()
{
    for (const Ref<Node>& button : Child("obj_level")->Children())
        Utility::UIButton::AddButtonListener(button, this, [] { GameLogic::Instance().CreateJourneyGame(); });
    // The remote config may unlock the Journey.
    for (const Event<>& change : {EventDefines::OnRemoteConfigFetched, EventDefines::OnJourneyLevelsChange})
        App::Event->AddEvent(change, this, &JourneyView::RefreshLater);
    App::Event->AddEvent(EventDefines::OnJourneyRewardArrive, this,
                         [this] { Child("obj_level")->Play("nudge"); });
}

// Shrinks the level map on screens that are too short for it. A notch moves down the bar above it.
void JourneyView::OnResize()
{
    constexpr float Bottom = 268, Top = 2016; // edges of the map
    const Device& device = ThisDevice();
    const float notch = device.safeArea.top * device.UnitsPerPixel();
    const float bar = 240 + notch / 2; // lower edge of the bar above the map, from the top of the screen
    _map->scale = std::min((node.Area().Size().y - bar - Bottom) / (Top - Bottom), 1.f);
    _map->position.y = Bottom * (1 - _map->scale); // stays above the tabs
}

Task JourneyView::Refresh()
{
    const int coins = JourneyModel::TakeRewardCoinFlyAmount();
    if (coins > 0)
        App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, coins);
    Finally land([] { App::Event->DispatchEvent(EventDefines::OnCoinFlyChange, 0); });

    co_await JourneyModel::Instance().Init();
    JourneyLogic::ShowState state = JourneyLogic::GetShowState();
    if (state == JourneyLogic::ShowState::Locked)
        co_return ShowLocked();
    const bool isEnd = state == JourneyLogic::ShowState::Last3Level;
    const auto [first, last] = JourneyLogic::GetStageRange(isEnd ? 3 : 4);
    Levels levels;
    for (int level = first; level <= last; ++level)
        levels.push_back(co_await JourneyLevelCatalogLogic::EnsureLevelDataAsync(level));
    ShowLevels(first, levels);
    Child("txt_comming")->Show(isEnd);
    _reward->Init();
    _reward->propTarget = Child("obj_level")->WorldPosition();
    if (coins > 0)
        co_await FlyCoins(coins);
    co_await _reward->Refresh();
}

// Waits for the current refresh: starting over would interrupt the animation of coins and gifts.
Task JourneyView::RefreshLater()
{
    while (_refresh.Running())
        co_await _refresh.Over();
    if (node.Visible())
        _refresh = Refresh();
}

void JourneyView::ShowLocked()
{
    Child("obj_normal")->Hide();
    Child("obj_lock")->Show();
    _reward->node.Hide();
    const int left = JourneyLogic::GetLeftCountToUnlock(); // 0 if the Journey is switched off
    Child("img_desc")->Show(left > 0);
    Child("txt_lock")->text = Translate("k_journey_lock_desc", left);
}

// `first` is the number of the first level in `levels`. Near the last level, this includes cleared ones. If
// the current level is missing, it is shown as an easy one; a tap on the button explains it.
void JourneyView::ShowLevels(int first, const Levels& levels)
{
    Child("obj_lock")->Hide();
    Child("obj_normal")->Show();
    const int current = JourneyLogic::CurrentStage();
    for (size_t i = 0; i < _leaves.size(); ++i)
    {
        const int level = first + int(i);
        const bool isThere = i < levels.size() && levels[i];
        _leaves[i]->node.Show(isThere || level == current);
        if (!_leaves[i]->node.Shown())
            continue;
        const auto difficulty = isThere ? ENumGameMode(levels[i]->levelInfo.difficulty) : ENumGameMode::Easy;
        using enum JourneyLeaf::State;
        _leaves[i]->Show(level, difficulty, level < current ? Cleared : level == current ? Current : Waiting);
        if (level == current)
            ShowPlayButton(difficulty);
    }
    const float start = _leaves[0]->node.position.y, step = _leaves[1]->node.position.y - start;
    Ref<Node> track = Child("progress_bg"), progress = Child("progress_bar_img");
    track->size.y = start + step * float(levels.size() - 1) - track->position.y;
    progress->size.y = step * float(current - first);
    progress->Show(current > first);
}

void JourneyView::ShowPlayButton(ENumGameMode difficulty)
{
    Ref<Node> button = DifficultyStyle::ShowChildFor(Child("obj_level"), difficulty);
    button->Child("label")->text = Translate("k_journey_level_desc", JourneyLogic::CurrentStage());
    if (Ref<Node> factor = button->FindChild("text_reward"))
        factor->text = DifficultyStyle::RewardFactorOf(difficulty);
}

Task JourneyView::FlyCoins(int coins)
{
    Future<bool> landed;
    node.GetInAncestors<MainBarView>()
        ->node.Child<CoinBarView>("obj_coin")
        ->OpenRewardCoinFlyView(coins, {}, true, [landed] { landed(true); });
    co_await landed;
}

} // namespace game
