#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The Journey has opened: the player goes there, or plays on in Classic.
class JourneyUnlockView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyUnlockView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
