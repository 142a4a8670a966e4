#pragma once

#include "engine/assets/Data.h"
#include "engine/core/Node.h"
#include <tuple>

namespace engine
{

// The members of a node that templates can set and that Node::Copy copies.
inline constexpr std::tuple Members{
    std::pair{"position", &Node::position},   std::pair{"size", &Node::size},
    std::pair{"anchor", &Node::anchor},       std::pair{"pivot", &Node::pivot},
    std::pair{"rotation", &Node::rotation},   std::pair{"scale", &Node::scale},
    std::pair{"mirrored", &Node::mirrored},   std::pair{"sprite", &Node::sprite},
    std::pair{"color", &Node::color},         std::pair{"slices", &Node::slices},
    std::pair{"fill", &Node::fill},           std::pair{"keepsShape", &Node::keepsShape},
    std::pair{"text", &Node::text},           std::pair{"font", &Node::font},
    std::pair{"alpha", &Node::alpha},         std::pair{"clip", &Node::clip},
    std::pair{"idle", &Node::idle},           std::pair{"layer", &Node::layer},
    std::pair{"order", &Node::order},         std::pair{"layout", &Node::layout},
    std::pair{"hugsWidth", &Node::hugsWidth}, std::pair{"hugsHeight", &Node::hugsHeight},
    std::pair{"hugsUpTo", &Node::hugsUpTo},   std::pair{"placed", &Node::placed},
    std::pair{"share", &Node::share},         std::pair{"blocks", &Node::blocks},
    std::pair{"usable", &Node::usable}};

template <class Action> void EachMember(Action action)
{
    std::apply([&](auto... member) { (action(member.first, member.second), ...); }, Members);
}

void Read(const Data& data, Font& font);
void Read(const Data& data, Layout& layout);

} // namespace engine
