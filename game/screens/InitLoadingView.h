#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// What a player sees first: the pond, the title, and a bar that fills while the game gets ready.
class InitLoadingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::SceneLayer,
                                               "Assets/QNGame/Bundles/Prefab/InitLoadingView.prefab"};
};

} // namespace game
