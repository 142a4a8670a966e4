#include "game/screens/journey/JourneyLeaf.h"

#include "game/flow/GameLogic.h"
#include "game/screens/journey/DifficultyStyle.h"

namespace game
{

// The template has one child node per state, named after it.
void JourneyLeaf::Show(int level, ENumGameMode difficulty, State state)
{
    Ref<Node> leaf = Child(ToText(state));
    for (const Ref<Node>& other : node.Children())
        other->Show(other == leaf);
    if (state == State::Cleared)
        return;
    const char* kind = state == State::Current ? "_selected_bg" : "_un_selected_bg";
    leaf->sprite =
        "Assets/QNGame/Bundles/Atlas/UI_journey.spriteatlas/" + DifficultyStyle::NameOf(difficulty) + kind;
    leaf->Child("txt_level")->text = ToText(level);

    const bool isHard = IsHard(difficulty);
    leaf->Child("txt_hard")->text = isHard ? GameLogic::Instance().GetModeDesc(difficulty) : "";
    leaf->Child("txt_level")->position.y = isHard ? 32 : 12; // hard levels have a second line below it
}

} // namespace game
