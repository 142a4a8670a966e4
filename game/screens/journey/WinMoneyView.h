#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/InGameData.h"

namespace game
{

// The coins for a cleared level of the Journey. An advertisement doubles them.
class WinMoneyView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/WinMoneyView.prefab"};

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    void ShowOffer();
    Task CountReward();
    static Task Double(Ref<WinMoneyView> popup);
    void Claim(bool isDoubled); // once; then the Journey goes on

    std::shared_ptr<InGameData> _game; // that was won
    bool _isClaimed = false;
};

} // namespace game
