#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The screen that contains the SDK's rating popup. RatingManager opens it and handles the answer.
class RatingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/RatingView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
