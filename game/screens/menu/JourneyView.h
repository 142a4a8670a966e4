#pragma once

#include "framework/core/UsingEngine.h"
#include "game/catalogs/Catalogs.h"

namespace game
{

class JourneyLeaf;
class JourneyRewardProgressView;

// The Journey page of the main menu: a map of the next levels, and the progress towards the next gift. While
// the Journey is locked, it shows what unlocks it.
class JourneyView : public Component
{
public:
    JourneyView();

private:
    using Levels = std::vector<JourneyLevelCatalogLogic::Level>;

    void OnShow() override { _refresh = Refresh(); }
    void OnResize() override;
    Task Refresh();
    Task RefreshLater();
    void ShowLocked();
    void ShowLevels(int first, const Levels& levels);
    void ShowPlayButton(ENumGameMode difficulty);
    Task FlyCoins(int coins); // animates the reward of the last level

    const Ref<Node> _map = Child("obj_map");
    const std::vector<Ref<JourneyLeaf>> _leaves = node.GetAll<JourneyLeaf>();
    const Ref<JourneyRewardProgressView> _reward = Child<JourneyRewardProgressView>("obj_reward");
    Task _refresh;
};

} // namespace game
