/*
 * Declares a popup that hands the player's yes or no back to its opener.
 */
#pragma once

#include "framework/ui/UIView.h"

namespace game
{

class ReliveView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/ReliveView.prefab"};

    struct Args
    {
        // Must be set, as it is called without a check.
        std::function<void(bool relive)> callback;
    } args;

private:
    void OnEnter() override;
};

} // namespace game
