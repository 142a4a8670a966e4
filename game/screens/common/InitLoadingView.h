#pragma once

#include "framework/ui/UIView.h"
#include "game/screens/common/InitLoadingLogic.h"

namespace game
{

// Loading screen with the game's title and a progress bar.
class InitLoadingView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::SceneLayer,
                                               "Assets/QNGame/Bundles/Prefab/InitLoadingView.prefab"};

private:
    Ref<BaseLogic> CreateLogic() override { return node.Add<InitLoadingLogic>(); }
    void OnEnter() override { FillBar(); }
    Task FillBar();
};

} // namespace game
