/*
 * Declares two views that share the behavior of one base class and differ only in the prefab their
 * Attribute names.
 */
#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The end of a game of Classic.
class CareerView : public UIView
{
private:
    // Although private, it still serves the derived views, which inherit this override.
    void OnEnter() override;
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
