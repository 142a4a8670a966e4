#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Tells a player who has too few coins how to get some: at once for an advertisement, else by playing.
class FreeCoinsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/FreeCoinsView.prefab"};

    struct Args
    {
        std::string subPath; // what the player wanted, for analytics
        int price = 0;       // of it
    } args;

private:
    void OnEnter() override;
    void OnRefresh() override { ShowOffer(); }
    void ShowOffer();
    static Task Earn(Ref<FreeCoinsView> popup);
};

} // namespace game
