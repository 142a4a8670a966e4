#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

// Tells for a second that the level is hard, and pays more, while its tiles arrive.
class JourneyHardView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyHardView.prefab"};

    struct Args
    {
        ENumGameMode mode = ENumGameMode::Hard; // or SuperHard
    } args;

private:
    void OnEnter() override;
    Task ShowBriefly();
};

} // namespace game
