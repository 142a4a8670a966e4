#pragma once

#include "framework/ui/UIView.h"
#include "game/player/InGameData.h"

namespace game
{

// Result screen of a Classic game: score, stage, coin reward, and a button for a new game. Its two
// subclasses are the screens with and without a new record.
class CareerView : public UIView
{
private:
    void OnEnter() override;
    void StartNewGame();
    Task AnimateReward(int coins);

    std::shared_ptr<const InGameData> _game; // the game whose result is shown, if any
    Task _reward;                            // starts the coin animation after a delay
};

class CareerArchievementView : public CareerView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::MiddleLayer,
                                               "Assets/QNGame/Bundles/Prefab/CareerArchievementView.prefab"};
};

class CareerResultView : public CareerView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::MiddleLayer,
                                               "Assets/QNGame/Bundles/Prefab/CareerResultView.prefab"};
};

} // namespace game
