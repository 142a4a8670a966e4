#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Toast: a short message that fades out after two seconds.
class NoticePopView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::NotifyLayer,
                                               "Assets/QNGame/Bundles/Prefab/NoticePopView.prefab"};

    struct Args
    {
        std::string text;

        void Fields(auto& field) { field("text", text); }
    } args;

private:
    void OnEnter() override;
    Task FadeAway();
};

} // namespace game
