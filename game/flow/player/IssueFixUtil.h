#pragma once

// What came to the game later is announced only to players who are new enough not to have it already.
namespace game::IssueFixUtil
{

void NewPlayerDataFix(); // for whoever hasn't been through the tutorial
void OldPlayerDataFix(); // for all others, once

} // namespace game::IssueFixUtil
