#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Covers the game while `action` changes what is behind, and goes by itself. Without an action it stays until
// it is closed, 10 s at most: nothing can be pressed, and soon it says why. The tutorial is never covered.
class LoadingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::TopLayer,
                                               "Assets/QNGame/Bundles/Prefab/LoadingView.prefab"};

    struct Args
    {
        std::function<void()> action;
    } args;

private:
    void OnEnter() override;
    Task Appear();
    Task Cover();
};

} // namespace game
