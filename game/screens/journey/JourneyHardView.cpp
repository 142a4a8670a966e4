/*
 * Fills the banner for one difficulty, plays its animation once and closes it without any input.
 */
#include "game/screens/journey/JourneyHardView.h"

#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/player/LocalizationUtil.h"
#include "game/screens/journey/DifficultyStyle.h"

namespace game
{

void JourneyHardView::OnEnter()
{
    for (const char* part : {"bg", "obj_flower"})
        DifficultyStyle::ShowChildFor(Child(part), args.mode);
    Ref<Node> label = DifficultyStyle::ShowChildFor(Child("text_hard"), args.mode);
    // Converts the text already on the chosen label, so no separate upper-case translation is
    // needed.
    label->text = LocalizationUtil::ToUpper(label->text);
    Child("txt_factor")->text = DifficultyStyle::RewardFactorOf(args.mode);
    ShowBriefly();
}

Task JourneyHardView::ShowBriefly()
{
    co_await node.Play("pass");
    App::UI->Close<JourneyHardView>();
}

} // namespace game
