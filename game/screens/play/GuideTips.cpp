#include "game/screens/play/GuideTips.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "game/flow/GuideLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"
#include "game/services/AudioManager.h"

namespace game
{

using namespace EventDefines;

GuideTips::GuideTips()
{
    if (!GuideLogic::Instance().IsGuideActive())
        return;
    for (const char* part : {"obj_top", "obj_bottom", "obj_glow", "txt_stage", "txt_mode"})
        Child(part)->Hide();
    Child("obj_guide_top")->Show();
    Utility::UIButton::AddButtonListener(Child("btn_skip"), this,
                                         [] { GuideLogic::Instance().CompleteGuide(0); });
    App::Event->AddEvent(OnStageChange, this, &GuideTips::ShowStep);
    App::Event->AddEvent(OnGuideStepAction, this, &GuideTips::ShowStep);
}

// Narrows the label as far as its number of lines allows, so that all lines have about the same length.
static void ShowText(Ref<Node> label, const std::string& key)
{
    constexpr float MaxWidth = 940, MinWidth = 400;
    label->text = LocalizationUtil::Translate(key);
    float height = label->TextSize(MaxWidth).y;
    for (float width = MaxWidth; width >= MinWidth && label->TextSize(width).y <= height; width -= 20)
        label->size.x = width;
}

void GuideTips::ShowStep()
{
    const GuideData* step = GuideLogic::Instance().CurrentGuideStepData();
    if (!step)
        return PlayCompletion();
    ShowText(Child("txt_guide_1"), step->TapTip);
    ShowText(Child("txt_guide_2"), step->TapDesc);
    _tip->Show();
    _tip->Play("fly_in");
}

void GuideTips::PlayCompletion()
{
    Child("btn_skip")->Hide();
    _tip->FadeTo(0, 0.3f);
    AudioManager::PlaySoundByName("stage_clear");
    App::Event->DispatchEvent(OnNewCongratulation, 3, Vec2{});
    Child("obj_tiles_container")->Emit("Assets/QNGame/Bundles/Effects/petals_rise");
}

} // namespace game
