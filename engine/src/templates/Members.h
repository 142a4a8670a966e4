/*
 * Holds one table of node members, as pairs of template name and member pointer, and a loop over
 * it. Reading templates, tweening and copying go through EachMember, so a member added here is
 * read and copied without further code there, and can be animated if its type has a Lerp. Its type
 * needs a Read overload. "shown" is not in the table because it is stored in the tree; the code
 * that reads and copies nodes handles it separately.
 */
#pragma once

#include "engine/tree/Node.h"
#include <tuple>

namespace engine
{

// The members of a node that templates can set and that Node::Copy copies.
inline constexpr std::tuple Members{std::pair{"position", &Node::position},
                                    std::pair{"size", &Node::size},
                                    std::pair{"anchor", &Node::anchor},
                                    std::pair{"pivot", &Node::pivot},
                                    std::pair{"rotation", &Node::rotation},
                                    std::pair{"scale", &Node::scale},
                                    std::pair{"mirrored", &Node::mirrored},
                                    std::pair{"sprite", &Node::sprite},
                                    std::pair{"color", &Node::color},
                                    std::pair{"slices", &Node::slices},
                                    std::pair{"fill", &Node::fill},
                                    std::pair{"keepsAspectRatio", &Node::keepsAspectRatio},
                                    std::pair{"text", &Node::text},
                                    std::pair{"font", &Node::font},
                                    std::pair{"alpha", &Node::alpha},
                                    std::pair{"clip", &Node::clip},
                                    std::pair{"idleAnimation", &Node::idleAnimation},
                                    std::pair{"layer", &Node::layer},
                                    std::pair{"order", &Node::order},
                                    std::pair{"layout", &Node::layout},
                                    std::pair{"fitsWidth", &Node::fitsWidth},
                                    std::pair{"fitsHeight", &Node::fitsHeight},
                                    std::pair{"maxSize", &Node::maxSize},
                                    std::pair{"inLayout", &Node::inLayout},
                                    std::pair{"grow", &Node::grow},
                                    std::pair{"blocksPointer", &Node::blocksPointer},
                                    std::pair{"clickable", &Node::clickable}};

// Calls the action for each entry, in the order of the table. The member pointers have different
// types, so the action must be generic, such as a lambda with an auto parameter. The loop can't be
// left early: callers that look for a name set a flag instead.
template <class Action> void EachMember(Action action)
{
    std::apply([&](auto... member) { (action(member.first, member.second), ...); }, Members);
}

} // namespace engine
