/*
 * Makes nodes from templates and from other nodes in the same way: CopyOf adds a node to the
 * parent, CopyData fills the branch with data and collects its components, and only then are these
 * created. A component's constructor thus finds the whole branch in place. A template is copied
 * from its cached prototype.
 */
#include "Engine.h"
#include "templates/Members.h"
#include "templates/Prototype.h"
#include "tree/ComponentCallbacks.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"

namespace engine
{

// Components that are still to be created, children first.
using PendingComponents = std::vector<std::pair<Node*, std::shared_ptr<const Recipe>>>;

static void CopyData(const Node& original, Node& copy, PendingComponents& pending)
{
    EachMember([&](const char*, auto member) { copy.*member = original.*member; });
    const Engine::Tree& from = Engine::TreeOf(original);
    Engine::Tree& to = Engine::TreeOf(copy);
    // These are kept in the tree and not in Members, so they must be copied by hand.
    to.shown = from.shown;
    to.animations = from.animations;
    to.templatePath = from.templatePath;
    for (const Node* child : from.children)
        if (!IsDestroyed(*child))
            CopyData(*child, AddNode(&copy, child->name), pending);
    // Parts of a prototype have a recipe but no component yet, and are copied too. Those whose
    // component is destroyed are left out.
    for (const auto& part : from.parts)
        if (!part->component || !IsDestroyed(*part->component))
            pending.emplace_back(&copy, part->recipe);
}

// If a component's constructor throws, the incomplete copy is destroyed.
static Ref<Node> CopyOf(const Node& original, Node& parent)
{
    Node& copy = AddNode(&parent, original.name);
    Engine::TreeOf(copy).isBeingMade = true;
    try
    {
        PendingComponents pending;
        CopyData(original, copy, pending);
        for (const auto& [node, recipe] : pending)
            AddComponent(*node, recipe);
    }
    catch (...)
    {
        copy.DestroyNow();
        throw;
    }
    Engine::TreeOf(copy).isBeingMade = false;
    NotifyVisibility(copy);
    return copy;
}

Ref<Node> Node::AddTemplate(const std::string& path)
{
    return CopyOf(PrototypeOf(path), *this);
}

Ref<Node> Node::CopyInto(Ref<Node> parent) const
{
    // The copy would become a part of its own original, and CopyData would meet the nodes that it
    // is just adding.
    if (IsInBranch(*parent, *this))
        throw std::runtime_error(PathOf(*this) + " can't be copied into " + PathOf(*parent));
    return CopyOf(*this, *parent);
}

Ref<Node> Node::Copy() const
{
    return CopyInto(Parent());
}

} // namespace engine
