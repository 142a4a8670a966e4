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

    // The center of the target in world units; none if there is no such node. Touchable skips nodes that are
    // covered or off screen, Place doesn't.
    std::optional<Vec2> TouchablePosition() const;
    std::optional<Vec2> Position() const;

    // Error messages for when Place or Touchable returns none.
    std::string WhyNotVisible() const;
    std::string WhyNotTouchable() const;
};

} // namespace app
