#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// A level of the Journey is lost. Its coins wait for the next try.
class LoseMoneyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/LoseMoneyView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
