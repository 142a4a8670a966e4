#pragma once

#include "framework/ui/UIView.h"
#include "game/rules/TileFunc.h"

namespace game
{

// Popup that explains a special tile type when the player first meets it.
class NewObsUnlockView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/NewObsUnlockView.prefab"};

    struct Args
    {
        TileType type = TileType::Obstacle;

        void Fields(auto& field) { field("type", type); }
    } args;

private:
    void OnEnter() override;
};

} // namespace game
