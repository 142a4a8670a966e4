#pragma once

#include "framework/ui/UIView.h"
#include "game/player/PropConfig.h"

namespace game
{

// Popup that announces a newly unlocked prop, whose first use is free.
class JourneyItemUnlockView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyItemUnlockView.prefab"};

    struct Args
    {
        PropConfig::PropType prop = PropConfig::PropType::Hammer;

        void Fields(auto& field) { field("prop", prop); }
    } args;

private:
    void OnEnter() override;
};

} // namespace game
