#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// The menu of a game that is paused.
class JourneySettingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneySettingView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
