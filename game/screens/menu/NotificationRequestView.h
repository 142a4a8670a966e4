#pragma once

#include "framework/ui/UIView.h"

namespace game
{

// Popup that explains why the game wants to show notifications, before the system dialog asks for it.
class NotificationRequestView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/NotificationRequestView.prefab"};

private:
    void OnEnter() override;
};

} // namespace game
