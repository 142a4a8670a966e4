/*
 * Turns nodes into readable paths for messages and finds nodes by such paths. Both directions
 * climb from a node to its parents: PathFrom joins the names, and Compare takes them off the end
 * of the path one by one. FindChild runs Compare on the nodes that FindBelow visits, and Child
 * adds an error for the case that nothing fits.
 */
#include "tree/NodePath.h"
#include "Engine.h"
#include "engine/host/Log.h"
#include "engine/tree/Scene.h"
#include "tree/Destruction.h"
#include <cxxabi.h>

namespace engine
{

static std::string PathFrom(const Node* top, const Node& node)
{
    // The name of `top` is left out, but a node without a parent gives its own name, so the root
    // still has a path.
    const Node* parent = Engine::ParentOf(node);
    return parent && parent != top ? PathFrom(top, *parent) + "/" + node.name : node.name;
}

std::string PathOf(const Node& node)
{
    return PathFrom(&Scene::Root(), node);
}

static std::string ClassOf(const Object& object)
{
    const char* mangled = typeid(object).name();
    // __cxa_demangle allocates the name with malloc, hence std::free. It returns null on failure,
    // and the mangled name is used then.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                     std::free);
    return name ? name.get() : mangled;
}

std::string DescribeObject(const Object& object)
{
    if (auto* node = dynamic_cast<const Node*>(&object))
        return PathOf(*node);
    if (auto* component = dynamic_cast<const Component*>(&object))
        return PathOf(component->node) + ": " + ClassOf(object);
    return ClassOf(object);
}

// The path of the template that the node was made from.
static std::string TemplateOf(const Node& node)
{
    for (const Node* above = &node; above; above = Engine::ParentOf(*above))
        if (!Engine::TreeOf(*above).templatePath.empty())
            return Engine::TreeOf(*above).templatePath;
    return "(made in code)";
}

void ThrowError(const Node& node, const std::string& what)
{
    throw std::runtime_error(TemplateOf(node) + ": " + PathOf(node) + what);
}

// Whether `path` is the full path from `top` to a node, or only the end of it.
enum class Match { None, End, Full };

// `node` must lie below `top`. For "Shop/Buy" it takes off "Buy", the slash and "Shop"; if the
// parent of Shop is `top` that is a full match, otherwise an end.
static Match Compare(const Node* node, const Node& top, std::string_view path)
{
    for (; node != &top; node = Engine::ParentOf(*node))
    {
        if (!path.ends_with(node->name))
            return Match::None;
        path.remove_suffix(node->name.size());
        if (path.empty())
            return Engine::ParentOf(*node) == &top ? Match::Full : Match::End;
        // Keeps names whole: "BigShop" ends with the node name "Shop", but the "g" before it is no
        // slash.
        if (path.back() != '/')
            return Match::None;
        path.remove_suffix(1);
    }
    return Match::None;
}

// Visits all nodes below `node` that are not destroyed, until `action` returns true.
template <class Action> static bool FindBelow(const Node& node, Action&& action)
{
    // Goes through the live list, so the action must not add or remove children. A destroyed child
    // is skipped with everything below it.
    for (Node* child : Engine::TreeOf(node).children)
        if (!IsDestroyed(*child) && (action(*child) || FindBelow(*child, action)))
            return true;
    return false;
}

Ref<Node> Node::FindChild(const std::string& path) const
{
    Node *found = nullptr, *other = nullptr;
    bool isFull = FindBelow(*this, [&](Node& node) {
        Match match = Compare(&node, *this, path);
        // A full match replaces an earlier end match and stops the search. Two ends are an error
        // only if no full match turns up, so the search goes on after the second.
        if (match == Match::Full || (match == Match::End && !found))
            found = &node;
        else if (match == Match::End && !other)
            other = &node;
        return match == Match::Full;
    });
    if (isFull || !other)
        return found;
    throw std::runtime_error(TemplateOf(*this) + ": '" + path + "' below " + PathOf(*this) + " could be " +
                             PathFrom(this, *found) + " or " + PathFrom(this, *other));
}

Ref<Node> Node::Child(const std::string& path) const
{
    if (Ref<Node> child = FindChild(path))
        return child;
    throw std::runtime_error(TemplateOf(*this) + ": no '" + path + "' below " + PathOf(*this));
}

std::vector<Ref<Node>> Node::FindAll(const std::string& name) const
{
    std::vector<Ref<Node>> all;
    FindBelow(*this, [&](Node& node) {
        if (node.name == name)
            all.push_back(node);
        // Returning false keeps the search going through the whole tree, parents before their
        // children.
        return false;
    });
    return all;
}

} // namespace engine
