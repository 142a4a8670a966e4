#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The pause menu of the running game.
class JourneySettingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneySettingView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
