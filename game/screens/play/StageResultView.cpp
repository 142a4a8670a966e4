#include "game/screens/play/StageResultView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/board/GameManager.h"
#include "game/flow/GameLogic.h"
#include "game/player/EventDefines.h"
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
    _start->text = LocalizationUtil::Translate("k_stage_num", stage + 1);
    Vec2 belowScore{0, GameManager::Instance->node.Area().max.y};
    App::Event->DispatchEvent(EventDefines::OnScoreShow, args.score, belowScore);
    PlayResult();
}

// The next stage starts while the flower animation ends and the new stage number flies to its label.
Task StageResultView::PlayResult()
{
    constexpr float BloomSeconds = 0.9f, FlySeconds = 0.4f;
    constexpr float LabelScale = 0.46f; // scales the text to the size of the label
    AudioManager::PlaySoundByName("stage_clear");
    Child("obj_petals")->Emit("Assets/QNGame/Bundles/Effects/petals_burst");
    _complete->Play("opens");
    co_await Seconds(BloomSeconds);

    AudioManager::PlaySoundByName("stage_start");
    _complete->Play("sinks");
    args.label->alpha = 0;
    GameLogic::Instance().NextStage();
    co_await Seconds(0.12f); // until the old text is gone
    Vec2 end = _start->Parent()->ToLocal(args.label->WorldPosition()) +
               Vec2{_start->TextSize().x * LabelScale / 2, 0};
    co_await All(_start->FadeTo(1, 0.15f), _start->MoveTo(end, FlySeconds, InOutQuad),
                 _start->ScaleTo(LabelScale, FlySeconds, InOutQuad));
    args.label->alpha = 1;
    App::UI->Close<StageResultView>();
}

} // namespace game
