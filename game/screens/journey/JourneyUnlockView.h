#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Popup that announces that the Journey is unlocked. The player opens it or stays in Classic.
class JourneyUnlockView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyUnlockView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
