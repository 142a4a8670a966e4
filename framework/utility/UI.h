#pragma once

#include "framework/core/Names.h"

namespace game::Utility::UI
{

// In the next frame, for those who need its sizes before it is drawn.
void RefreshLayout(Ref<Node> node);

} // namespace game::Utility::UI
