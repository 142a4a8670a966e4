#pragma once

#include "framework/core/Names.h"

namespace game
{

// Moves its node on tablets in landscape, which have room beside the board or picture:
//     "LandscapePlace": {"position": [760, 0], "layout": "Column"}
class LandscapePlace : public Component
{
public:
    LandscapePlace();

private:
    void Fit();

    const Vec2 _upright = node.position, _position = Setting("position", _upright);
    const Layout::Kind _uprightLayout = node.layout.kind, _layout = Setting("layout", _uprightLayout);
};

} // namespace game
