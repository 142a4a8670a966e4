#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The end of a game of Classic: how far it went, what it brings, and the way into the next one.
class CareerView : public UIView
{
private:
    void OnEnter() override;
    void StartAnew();
    Task Celebrate();
    Task CountScore(int score);
    Task LandReward(int coins);

    Task _reward; // until its coins fly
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
