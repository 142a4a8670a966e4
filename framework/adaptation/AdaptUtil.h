#pragma once

// Which layout the screens have.
namespace game::AdaptUtil
{

bool IsTablet();   // a large screen that is also wide enough for more than a phone's layout
bool IsPortrait(); // a square screen counts as one, too

} // namespace game::AdaptUtil
