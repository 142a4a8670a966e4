/*
 * Switches the game screen to its tutorial layout if a guide is active when the component is
 * created; otherwise it leaves the screen alone and subscribes to nothing. From then on, stage
 * changes and guide actions both lead to ShowStep, which reads the current step from GuideLogic.
 */
#include "game/screens/play/GuideTips.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "game/flow/GuideLogic.h"
#include "game/player/EventDefines.h"
#include "game/player/LocalizationUtil.h"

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
    _tip->Show();
    Utility::UIButton::AddButtonListener(Child("btn_skip"), this,
                                         [] { GuideLogic::Instance().CompleteGuide(0); });
    App::Event->AddEvent(OnStageChange, this, &GuideTips::ShowStep);
    App::Event->AddEvent(OnGuideStepAction, this, &GuideTips::ShowStep);
}

// Narrows the label as far as its number of lines allows, so that all lines have about the same length.
static void BalanceLines(Node& label)
{
    constexpr float MaxWidth = 940, MinWidth = 400;
    float height = label.TextSize(MaxWidth).y;
    // Stops before the width at which the text would need another line. If it takes two lines at
    // 940 and at 600 but three at 580, the label becomes 600 wide.
    for (float width = MaxWidth; width >= MinWidth && label.TextSize(width).y <= height; width -= 20)
        label.size.x = width;
}

// A text that replaces another one flies in from below.
static void ShowText(Ref<Node> label, const std::string& key)
{
    const std::string old = std::exchange(label->text, LocalizationUtil::Translate(key));
    BalanceLines(*label);
    // The first text and an unchanged one appear without animation, as ShowStep can run again for
    // the same step.
    if (!old.empty() && old != label->text)
        label->Play("fly_in");
}

void GuideTips::ShowStep()
{
    const GuideData* step = GuideLogic::Instance().CurrentGuideStepData();
    // No step means that the guide has no more tips to show.
    if (!step)
    {
        Child("btn_skip")->Hide();
        _tip->FadeTo(0, 0.3f);
        return;
    }
    ShowText(Child("txt_guide_1"), step->TapTip);
    ShowText(Child("txt_guide_2"), step->TapDesc);
}

} // namespace game
