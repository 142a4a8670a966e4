/*
 * Builds and rearranges the tree through two links that must change together: a node's parent
 * pointer and the parent's list of children. The place in that list is the sibling index. MoveInto
 * keeps the node's local values, while LiftInto adjusts them to keep its place in the world.
 */
#include "Engine.h"
#include <algorithm>
#include <cmath>

namespace engine
{

Node& Engine::NewNode(Node* parent, const std::string& name)
{
    Node* node = new Node;
    node->name = name;
    TreeOf(*node).parent = parent;
    if (parent)
        TreeOf(*parent).children.push_back(node);
    return *node;
}

Node::Node() : _tree(std::make_unique<Tree>()) {}

Node::~Node() {}

std::vector<Ref<Node>> Node::Children() const
{
    std::vector<Ref<Node>> living;
    for (Node* child : _tree->children)
        if (!Engine::Marked(*child))
            living.push_back(child);
    return living;
}

Ref<Node> Node::Parent() const
{
    return _tree->parent;
}

Ref<Node> Node::Add(const std::string& name)
{
    return Engine::NewNode(this, name);
}

void Node::MoveInto(Ref<Node> parent)
{
    if (_tree->parent)
        std::erase(Engine::TreeOf(*_tree->parent).children, this);
    _tree->parent = &*parent;
    Engine::TreeOf(*parent).children.push_back(this);
    Engine::ShowHooks(*this);
}

void Node::LiftInto(Ref<Node> parent)
{
    Vec2 world = WorldPosition();
    // The node's x axis, seen in world space before and after the move, gives both corrections. If
    // its length goes from 2 to 4, the scale is halved; the difference in angle is added to the
    // rotation in degrees.
    Vec2 side = ToWorld({1, 0}) - world;
    MoveInto(parent);
    Vec2 newSide = ToWorld({1, 0}) - WorldPosition();
    scale *= Length(side) / Length(newSide);
    rotation += (std::atan2(side.y, side.x) - std::atan2(newSide.y, newSide.x)) * 57.2957795f;
    SetWorldPosition(world);
}

int Node::Index() const
{
    auto& siblings = Engine::TreeOf(*_tree->parent).children;
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetIndex(int index)
{
    auto& siblings = Engine::TreeOf(*_tree->parent).children;
    std::erase(siblings, this);
    // The index counts among the other siblings: A of A, B, C set to 1 gives B, A, C. Too large an
    // index means the end, on which ToFront relies.
    siblings.insert(siblings.begin() + std::min(size_t(index), siblings.size()), this);
}

void Node::ToFront()
{
    SetIndex(1 << 30);
}

} // namespace engine
