#pragma once

// Migrates saved data. Players from before the unlock popups get hints and the Journey as already unlocked
// and announced; only new players see the popups.
namespace game::IssueFixUtil
{

void NewPlayerDataFix(); // for players who haven't completed the tutorial
void OldPlayerDataFix(); // for all others; changes something only once

} // namespace game::IssueFixUtil
