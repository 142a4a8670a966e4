#include "game/screens/journey/WellDoneView.h"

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
    if (!GameLogic::Instance().IsRunning(args.game))
        return App::UI->Close<WellDoneView>();
    Child("txt_level")->text = LocalizationUtil::Translate("k_level_clear", args.game->Stage);
    DifficultyStyle::ShowChildFor(Child("img_lotus"), args.game->Mode);
    AudioManager::PlaySoundByName("stage_clear");
    Child("btn_Continue")->FadeTo(1, 0.2f);
    Child("WellDone_ani")->Play("opens");
    Child("obj_petals")->Emit("Assets/QNGame/Bundles/Effects/petals_fall");
    OpenRewardPopup();
}

// Ignores taps until the popup can be seen: they were meant for the board. Closes only when WinMoneyView is
// open, so that the board doesn't flash up between them.
Task WellDoneView::OpenRewardPopup()
{
    constexpr float MaxSeconds = 3.2f, UnseenSeconds = 0.25f;
    co_await Seconds(UnseenSeconds);
    Future<bool> tapped;
    Utility::UIButton::AddButtonListener(Child("btn_Continue"), this, [tapped] { tapped(true); },
                                         {.effectType = Utility::BtnEffectType::None});
    co_await Any(tapped, Seconds(MaxSeconds - UnseenSeconds));
    co_await App::UI->OpenAsync<WinMoneyView>({.game = args.game});
    App::UI->Close<WellDoneView>();
}

} // namespace game
