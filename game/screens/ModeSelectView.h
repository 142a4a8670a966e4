/*
 * Declares the popup for choosing a game mode; it takes no arguments and sets itself up in
 * OnEnter.
 */
#pragma once

#include "framework/ui/UIView.h"

namespace game
{

class ModeSelectView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ModeSelectView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
