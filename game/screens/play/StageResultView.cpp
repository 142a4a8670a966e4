#include "game/screens/play/StageResultView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/flow/GameLogic.h"
#include "game/screens/common/LocalizationUtil.h"
#include "game/services/AudioManager.h"

namespace game
{

void StageResultView::OnEnter()
{
    if (!args.label) // its game has ended meanwhile
        return App::UI->Close<StageResultView>();
    const InGameData& game = *GameLogic::Instance().InGameData;
    bool isJourney = game.GameStyle == ENumGameStyle::Journey;
    Child("txt_stage_complete")->text =
        LocalizationUtil::Translate(isJourney ? "k_level_clear" : "k_stage_clear", game.Stage);
    Child("txt_add_score")->text = args.score > 0 ? Format("+{0}", args.score) : "";
    _start->text =
        LocalizationUtil::Translate(isJourney ? "k_journey_level_desc" : "k_stage_num", game.Stage + 1);
    PlayResult();
}

Task StageResultView::PlayResult()
{
    constexpr float LabelScale = 0.46f; // as large as the label in the end
    AudioManager::PlaySoundByName("stage_clear");
    node.Emit("Assets/QNGame/Bundles/Effects/petals_burst");
    co_await _complete->Play("complete");

    AudioManager::PlaySoundByName("stage_start");
    _start->Show();
    co_await Seconds(0.25f);
    Vec2 end = _start->Parent()->ToLocal(args.label->WorldPosition()) +
               Vec2{_start->TextSize().x * LabelScale / 2, 0};
    co_await All(_start->MoveTo(end, 0.4f, InOutQuad), _start->ScaleTo(LabelScale, 0.4f, InOutQuad),
                 args.label->FadeTo(0, 0.3f));
    args.label->text = _start->text;
    args.label->alpha = 1;
    GameLogic::Instance().NextStage();
    App::UI->Close<StageResultView>();
}

} // namespace game
