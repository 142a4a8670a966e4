#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Covers the screen and blocks input. With an action: fades in, runs it, fades out and closes. Without one:
// stays open until it is closed, 10 seconds at most. Never shown during the tutorial.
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
    Task FadeIn();
    Task RunAction();
};

} // namespace game
