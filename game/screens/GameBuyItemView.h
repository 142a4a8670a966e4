/*
 * Declares a popup that is opened for one prop and carries a callback from its opener; an opener
 * that names no prop gets Hint.
 */
#pragma once

#include "framework/ui/UIView.h"
#include "game/board/props/PropConfig.h"

namespace game
{

class GameBuyItemView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/GameBuyItemView.prefab"};

    struct Args
    {
        PropConfig::PropType prop = PropConfig::PropType::Hint;
        std::function<void()> bought;
    } args;

private:
    void OnEnter() override;
};

} // namespace game
