#pragma once

#include "framework/core/UsingEngine.h"

namespace game::Utility::UI
{

// Updates the layout of `node` and its children in the next frame, before it is drawn.
void RefreshLayout(Ref<Node> node);

} // namespace game::Utility::UI
