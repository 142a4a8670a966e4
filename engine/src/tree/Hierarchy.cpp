/*
 * Adds, moves and orders nodes and lists what a branch holds. BranchOf and PartsBelow include
 * destroyed objects that are still attached, since destruction has to reach them; Children,
 * Components and the sibling indices leave them out. Whatever changes the order of components must
 * call InvalidateParts, because callbacks walk a cached list.
 */
#include "Engine.h"
#include "tree/ComponentCallbacks.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"
#include <algorithm>

namespace engine
{

Node::Node() : _tree(std::make_unique<Tree>()) {}

Node::~Node() = default;

// Hands out the live list, destroyed nodes included, so a loop over it must not run code that adds
// or removes children.
static std::vector<Node*>& ChildrenOf(const Node& node)
{
    return Engine::TreeOf(node).children;
}

// ---------------------------------------------------------------- Tree.h

Node& AddNode(Node* parent, const std::string& name)
{
    Node& node = Engine::NewNode();
    node.name = name;
    Engine::TreeOf(node).parent = parent;
    if (!parent)
        return node;
    ChildrenOf(*parent).push_back(&node);
    // A node below a destroyed parent has to be marked too, as the parent's own marking came
    // before it was there.
    if (IsDestroyed(*parent))
        MarkDestroyed(node);
    return node;
}

static void Collect(Node& node, std::vector<Node*>& nodes)
{
    nodes.push_back(&node);
    for (Node* child : ChildrenOf(node))
        Collect(*child, nodes);
}

std::vector<Node*> BranchOf(Node& node)
{
    std::vector<Node*> nodes;
    Collect(node, nodes);
    return nodes;
}

static void Collect(const Node& node, std::vector<Part*>& parts)
{
    // A node's own parts come before those of its children, which gives callbacks their order.
    for (const auto& part : Engine::TreeOf(node).parts)
        parts.push_back(part.get());
    for (const Node* child : ChildrenOf(node))
        Collect(*child, parts);
}

std::vector<Part*> PartsBelow(const Node& node)
{
    std::vector<Part*> parts;
    Collect(node, parts);
    return parts;
}

bool IsInBranch(const Node& node, const Node& top)
{
    // The walk starts at the node itself, so a node is in its own branch.
    const Node* ancestor = &node;
    while (ancestor && ancestor != &top)
        ancestor = Engine::TreeOf(*ancestor).parent;
    return ancestor;
}

// ---------------------------------------------------------------- Node.h

std::vector<Ref<Node>> Node::Children() const
{
    std::vector<Ref<Node>> living;
    for (Node* child : _tree->children)
        if (!IsDestroyed(*child))
            living.push_back(child);
    return living;
}

std::vector<Component*> Node::Components() const
{
    std::vector<Component*> living;
    for (const auto& part : _tree->parts)
        if (!IsDestroyed(*part->component))
            living.push_back(part->component);
    return living;
}

std::vector<Component*> Node::ComponentsBelow() const
{
    std::vector<Component*> living;
    for (Part* part : PartsBelow(*this))
        if (!IsDestroyed(*part->component))
            living.push_back(part->component);
    return living;
}

Ref<Node> Node::Parent() const
{
    return _tree->parent;
}

Ref<Node> Node::Add(const std::string& name)
{
    return AddNode(this, name);
}

void Node::Reparent(Ref<Node> parent)
{
    // Moving a node into its own branch would form a loop cut off from the root, and the root has
    // no parent to leave.
    if (IsInBranch(*parent, *this) || !_tree->parent)
        throw std::runtime_error(PathOf(*this) + " can't move into " + PathOf(*parent));
    if (IsDestroyed(*this)) // a destroyed node stays where it is
        return;
    // The node shares the fate of its new parent, but stays below the old one until it is removed.
    if (IsDestroyed(*parent))
        return Destroy();
    // With the same parent as before, this just moves the node behind its siblings.
    std::erase(ChildrenOf(*_tree->parent), this);
    _tree->parent = &*parent;
    ChildrenOf(*parent).push_back(this);
    // Must come before NotifyVisibility, whose callbacks may already need the current list.
    InvalidateParts();
    NotifyVisibility(*this);
}

// Destroyed siblings don't count.
int Node::Index() const
{
    if (!_tree->parent)
        return 0;
    auto& siblings = ChildrenOf(*_tree->parent);
    auto here = std::ranges::find(siblings, this);
    return int(std::count_if(siblings.begin(), here, [](Node* node) { return !IsDestroyed(*node); }));
}

void Node::SetIndex(int index)
{
    if (!_tree->parent || IsDestroyed(*this))
        return;
    auto& siblings = ChildrenOf(*_tree->parent);
    std::erase(siblings, this);
    auto place = siblings.begin();
    // Steps over as many living siblings as the index says, and over destroyed ones next to them.
    // With A, a destroyed X and B, index 1 counts A, skips X and inserts before B, so Index gives
    // 1 again. Zero or less means first among the living, too much means last.
    for (; place != siblings.end() && (index > 0 || IsDestroyed(**place)); ++place)
        index -= !IsDestroyed(**place);
    siblings.insert(place, this);
    InvalidateParts();
}

void Node::BringToFront()
{
    // The number of all children is never below that of the other living ones, so SetIndex runs to
    // the end of the list.
    SetIndex(int(_tree->parent ? ChildrenOf(*_tree->parent).size() : 0));
}

} // namespace engine
