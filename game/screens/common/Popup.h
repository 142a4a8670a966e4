#pragma once

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"

namespace game
{

// Makes a popup close on a tap on its close button or on the mask around it.
template <class Popup> void CloseOnTap(Popup* popup)
{
    auto close = [] { App::UI->Close<Popup>(); };
    Utility::UIButton::AddButtonListener(popup->node.Child("btn_close"), popup, close);
    Utility::UIButton::AddButtonListener(popup->node.Child("img_mask"), popup, close,
                                         {.effectType = Utility::BtnEffectType::None});
}

} // namespace game
