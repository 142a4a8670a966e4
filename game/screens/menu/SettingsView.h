#pragma once

#include "framework/ui/UIView.h"
#include "game/flow/GameTypes.h"

namespace game
{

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
    void AddSwitch(const std::string& row, bool isOn, std::function<void(bool)> change);
    void ContactUs();
    void PlayGuide();
};

} // namespace game
