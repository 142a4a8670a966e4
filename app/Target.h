#pragma once

#include "engine/core/Node.h"

namespace app
{

using engine::Node;
using engine::Ref;
using engine::Vec2;

// What a script points at: "540,1200" is a pixel of the screen, anything else the name or path of a node.
// "Shop/btn_close" is any btn_close below a Shop, however deep.
struct Target
{
    std::string text;
    std::optional<Vec2> pixel;

    explicit Target(std::string text);

    // The visible nodes that it names, the topmost first.
    std::vector<Ref<Node>> Seen() const;

    // Where it is touched or left: a world point. None when it can't be.
    std::optional<Vec2> Touchable() const;
    std::optional<Vec2> Place() const;

    // Why there is none.
    std::string WhyUnseen() const;
    std::string WhyUntouchable() const;
};

} // namespace app
