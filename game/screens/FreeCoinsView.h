/*
 * Declares a popup that is opened with a text argument, `subPath`, and sets itself up in OnEnter.
 */
#pragma once

#include "framework/ui/UIView.h"

namespace game
{

class FreeCoinsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/FreeCoinsView.prefab"};

    struct Args
    {
        std::string subPath;
    } args;

private:
    void OnEnter() override;
};

} // namespace game
