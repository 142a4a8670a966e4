#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The screen around the kit's question for a rating. RatingManager opens it, and hears the answer: what
// `RatingLogic` would do.
class RatingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/RatingView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
