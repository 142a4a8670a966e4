#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Tells why the game would like to show notifications, before the system asks.
class NotificationRequestView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/NotificationRequestView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
