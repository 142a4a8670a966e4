#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// Banner at the start of a hard level: shows its difficulty and reward factor while the tiles appear.
class JourneyHardView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/JourneyHardView.prefab"};

    struct Args
    {
        ENumGameMode mode = ENumGameMode::Hard; // or SuperHard

        void Fields(auto& field) { field("mode", mode); }
    } args;

private:
    void OnEnter() override;
    Task ShowBriefly();
};

} // namespace game
