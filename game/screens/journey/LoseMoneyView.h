#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/InGameData.h"

namespace game
{

// A level of the Journey is lost. Its coins wait for the next try.
class LoseMoneyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/LoseMoneyView.prefab"};

    struct Args
    {
        std::shared_ptr<InGameData> game; // that it is the result of
    } args;

private:
    void OnEnter() override;
};

} // namespace game
