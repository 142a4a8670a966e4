/*
 * Finds nodes by name or by the end of their path, and describes nodes in errors by path and
 * template. FindChild gathers the matches, prefers a full path, returns null if there is none and
 * throws if it can't decide; Child throws for none as well. The search goes through Children, so
 * destroyed nodes aren't found.
 */
#include "Engine.h"

namespace engine
{

std::string Engine::PathOf(const Node& node)
{
    Node* parent = TreeOf(node).parent;
    // The root's name is left out of the paths of nodes below it.
    return parent && parent != root ? PathOf(*parent) + "/" + node.name : node.name;
}

std::string Engine::TemplateOf(const Node& node)
{
    // The nearest template wins, so a node from a nested template names that one and not the outer
    // one.
    for (const Node* above = &node; above; above = TreeOf(*above).parent)
        if (!TreeOf(*above).templatePath.empty())
            return TreeOf(*above).templatePath;
    return "(made in code)";
}

static void Collect(const Node& node, const std::string& above, const std::string& path,
                    std::vector<std::pair<std::string, Ref<Node>>>& found)
{
    for (const Ref<Node>& child : node.Children())
    {
        std::string here = above + "/" + child->name;
        // The added slash makes only whole names match: "Shop/Buy" finds "Home/Shop/Buy" but not
        // "Home/BigShop/Buy".
        if (here.ends_with("/" + path))
            found.push_back({here.substr(1), child});
        Collect(*child, here, path, found);
    }
}

Ref<Node> Node::FindChild(const std::string& path) const
{
    std::vector<std::pair<std::string, Ref<Node>>> found;
    Collect(*this, "", path, found);
    // A full path settles it even with several matches: "Buy" directly below this node is taken
    // over "Shop/Buy".
    for (auto& [full, node] : found)
        if (full == path)
            return node;
    if (found.size() > 1)
        throw std::runtime_error(Engine::TemplateOf(*this) + ": '" + path + "' below " +
                                 Engine::PathOf(*this) + " could be " + found[0].first + " or " +
                                 found[1].first);
    return found.empty() ? nullptr : found[0].second;
}

Ref<Node> Node::Child(const std::string& path) const
{
    if (Ref<Node> child = FindChild(path))
        return child;
    throw std::runtime_error(Engine::TemplateOf(*this) + ": no '" + path + "' below " +
                             Engine::PathOf(*this));
}

std::vector<Ref<Node>> Node::FindAll(const std::string& name) const
{
    std::vector<Ref<Node>> all;
    for (const Ref<Node>& child : Children())
    {
        if (child->name == name)
            all.push_back(child);
        for (const Ref<Node>& below : child->FindAll(name))
            all.push_back(below);
    }
    return all;
}

} // namespace engine
