#pragma once

#include "engine/tree/Node.h"

namespace app
{

using engine::Node;
using engine::Ref;
using engine::Vec2;

// The target of a script command: "540,1200" is a pixel of the screen, anything else the name or path of a
// node. "Shop/btn_close" matches any btn_close below a Shop, at any depth.
struct Target
{
    std::string text;
    std::optional<Vec2> pixel;

    explicit Target(std::string text);

    // The visible nodes that match, topmost first.
    std::vector<Ref<Node>> VisibleMatches() const;

    // The pixel, or the center of the topmost match, in world units. None if there is no match, or for
    // TouchablePosition, if all are covered or off screen.
    std::optional<Vec2> Position() const;
    std::optional<Vec2> TouchablePosition() const;

    // Error messages for when Position or TouchablePosition returns none.
    std::string WhyNotVisible() const;
    std::string WhyNotTouchable() const;
};

} // namespace app
