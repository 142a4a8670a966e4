#include "game/screens/play/StageResultView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/player/LocalizationUtil.h"
#include "game/services/AudioManager.h"

namespace game
{

void StageResultView::OnEnter()
{
    if (!args.label) // the game has ended meanwhile
        return App::UI->Close<StageResultView>();
    const int stage = GameLogic::Instance().InGameData->Stage;
    Child("txt_stage_complete")->text = LocalizationUtil::Translate("k_stage_clear", stage);
    Child("txt_add_score")->text = "+" + LocalizationUtil::GroupDigits(args.score);
    Child("txt_add_score")->Show(args.score > 0);
    _start->text = LocalizationUtil::Translate("k_stage_num", stage + 1);
    PlayResult();
}

// The next stage starts when its number has reached the stage label.
Task StageResultView::PlayResult()
{
    constexpr float FlySeconds = 0.5f;
    constexpr float LabelScale = 0.54f; // scales the text to the size of the label
    AudioManager::PlaySoundByName("stage_clear");
    Child("obj_petals")->Emit("Assets/QNGame/Bundles/Effects/petals_burst");
    co_await _complete->Play("opens");

    AudioManager::PlaySoundByName("stage_start");
    _complete->Play("sinks");
    args.label->alpha = 0;
    Vec2 end = _start->Parent()->ToLocal(args.label->WorldPosition()) +
               Vec2{_start->TextSize().x * LabelScale / 2, 0};
    co_await All(_start->MoveTo(end, FlySeconds, Linear), _start->ScaleTo(LabelScale, FlySeconds, Linear));
    args.label->text = _start->text; // GameSceneView only sets it when the next stage is loaded
    args.label->alpha = 1;
    App::UI->Close<StageResultView>();
    GameLogic::Instance().NextStage();
}

} // namespace game
