#pragma once

// Later additions to the game are announced only to new players; old players have them already.
namespace game::IssueFixUtil
{

void NewPlayerDataFix(); // for players who haven't been through the tutorial
void OldPlayerDataFix(); // for all others, once

} // namespace game::IssueFixUtil
