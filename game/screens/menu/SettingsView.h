#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

// The screen around the kit's settings page. It does what the rows say: `SettingsLogic`.
class SettingsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/SettingsView.prefab"};

    struct Args
    {
        ENumGameStyle startStyle = ENumGameStyle::Guide; // to which the tutorial leads back
    } args;

private:
    void OnEnter() override;
    void PlayGuide();
};

} // namespace game
