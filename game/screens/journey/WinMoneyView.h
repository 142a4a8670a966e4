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

    struct Args
    {
        std::shared_ptr<InGameData> game; // that it is the result of
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    bool IsStale(const std::string& reason) const;
    void ShowOffer();
    Task CountReward();
    static Task Double(Ref<WinMoneyView> popup);
    bool Claim(bool isDoubled); // true once; then the Journey can go on

    bool _isClaimed = false;
};

} // namespace game
