/*
 * Fills the popup for one prop and leads on to its guide.
 */
#include "game/screens/journey/JourneyItemUnlockView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/player/PlayerData.h"

namespace game
{

void JourneyItemUnlockView::OnEnter()
{
    // This name forms both translation keys and the sprite path, so a new prop needs all three.
    const std::string name = PlayerData::Instance().GetProp(args.prop)->PropName();
    Child("txt_title")->text = LocalizationUtil::Translate("k_item_" + name);
    Child("txt_tips")->text = LocalizationUtil::Translate("k_item_" + name + "_desc");
    Child("img_icon")->sprite = "Assets/QNGame/Bundles/Atlas/UI_props.spriteatlas/prop_" + name;
    if (!GameLogic::Instance().CanEnterPropClickGuide(args.prop)) // an undo needs a move first
        Child("btn_Continue/label")->text = LocalizationUtil::Translate("k_common_got_it");
    // Copies the prop, because the guide starts from the callback of Close, when the view's args
    // may be gone.
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this, [prop = args.prop] {
        App::UI->Close<JourneyItemUnlockView>([prop] { GameLogic::Instance().TryEnterPropClickGuide(prop); });
    });
}

} // namespace game
