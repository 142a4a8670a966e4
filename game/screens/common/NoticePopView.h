#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// A line that tells something, and goes by itself.
class NoticePopView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::NotifyLayer,
                                               "Assets/QNGame/Bundles/Prefab/NoticePopView.prefab"};

    struct Args
    {
        std::string text;
    } args;

private:
    void OnEnter() override;
    Task FadeAway();
};

} // namespace game
