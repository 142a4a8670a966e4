/*
 * Plays the sound and effects for a cleared level and hands the same game on to WinMoneyView.
 * OnEnter starts everything at once, and OpenRewardPopup runs beside it as the timer that ends the
 * popup.
 */
#include "game/screens/journey/WellDoneView.h"

#include "engine/assets/Assets.h"
#include "engine/tasks/Future.h"
#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/screens/journey/DifficultyStyle.h"
#include "game/screens/journey/WinMoneyView.h"
#include "game/services/AudioManager.h"

namespace game
{

void WellDoneView::OnEnter()
{
    // Without a running game there is nothing to celebrate. Returning here also keeps the reward
    // popup from being opened.
    if (!GameLogic::Instance().IsRunning(args.game))
        return App::UI->Close<WellDoneView>();
    Child("txt_level")->text = LocalizationUtil::Translate("k_level_clear", args.game->Stage);
    DifficultyStyle::ShowChildFor(Child("img_lotus"), args.game->Mode);
    AudioManager::PlaySoundByName("stage_clear");
    Child("WellDone_ani")->Play("opens");
    Child("obj_petals")->Emit("Assets/QNGame/Bundles/Effects/petals_fall");
    OpenRewardPopup();
}

Task WellDoneView::OpenRewardPopup()
{
    Future<bool> tapped;
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this, [tapped] { tapped(true); },
                                         {.effectType = Utility::BtnEffectType::None});
    // Goes on at the first tap or after 3.2 seconds, whichever comes first.
    co_await Any(tapped, Seconds(3.2f));
    // Both popups fade at the same time: this one closes first, as the next one would hide it.
    co_await Assets::Load(WinMoneyView::Attribute.path);
    // The prefab is loaded while this popup is still visible, so that OpenSync can follow directly
    // and leaves no gap between the two.
    App::UI->Close<WellDoneView>();
    App::UI->OpenSync<WinMoneyView>({.game = args.game});
}

} // namespace game
