#pragma once

#include "framework/core/UsingEngine.h"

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

    const Vec2 _portraitPosition = node.position, _landscapePosition = Setting("position", _portraitPosition);
    const Layout::Kind _portraitLayout = node.layout.kind,
                       _landscapeLayout = Setting("layout", _portraitLayout);
};

} // namespace game
