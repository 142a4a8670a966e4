#pragma once

#include "framework/ui/UIView.h"
#include "game/player/GameTypes.h"

namespace game
{

// The screen that contains the SDK's settings page, and handles the taps on its rows.
class SettingsView : public UIView
{
public:
    static constexpr UIViewAttribute Attribute{UILayer::PopupLayer,
                                               "Assets/QNGame/Bundles/Prefab/SettingsView.prefab"};

    struct Args
    {
        ENumGameStyle startStyle = ENumGameStyle::Guide; // the style to return to after the tutorial

        void Fields(auto& field) { field("startStyle", startStyle); }
    } args;

private:
    void OnEnter() override;
    void PlayGuide();
};

} // namespace game
