/*
 * Declares the main menu as a view on the scene layer; an opener that passes no mode gets Classic.
 */
#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

class MainBarView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::SceneLayer,
                                               "Assets/QNGame/Bundles/Prefab/MainBarView.prefab"};

    struct Args
    {
        EMainBarMode mode = EMainBarMode::Classic;
    } args;

private:
    void OnEnter() override;
};

} // namespace game
