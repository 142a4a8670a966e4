/*
 * Flattens the tree into a list of visible nodes in draw order. AddVisible walks down from the
 * root and passes transform, opacity, layer, order and clip on through the parent's item;
 * CollectVisibleNodes then sorts the result. Clips have a list of their own, so the indices that
 * refer to them survive the sorting.
 */
#include "tree/DrawList.h"
#include "Engine.h"
#include "engine/host/Log.h"
#include "engine/tree/Scene.h"
#include "tree/Destruction.h"
#include "tree/NodePath.h"
#include <algorithm>
#include <set>
#include <tuple>

namespace engine
{

static std::vector<std::string> layers{"Default"};

// The place of a name is its layer number, so the first layer is drawn at the back. Names are
// looked up anew at each collection.
void Scene::SetLayers(std::vector<std::string> names)
{
    layers = std::move(names);
}

static int LayerOf(const Node& node, int parent)
{
    auto found = std::ranges::find(layers, node.layer);
    if (found != layers.end())
        return int(found - layers.begin());
    // An unknown name is logged once, as the lookup recurs with each collection.
    static std::set<std::string> reported;
    if (reported.insert(node.layer).second)
        Log::Error(PathOf(node) + " names an unknown layer '" + node.layer + "'");
    return parent;
}

bool DrawList::IsClipped(int clip, Vec2 world) const
{
    for (; clip >= 0; clip = clips[clip].outer)
        if (!NodeGeometry{clips[clip].toWorld, clips[clip].area}.Contains(world))
            return true;
    return false;
}

static int AddClip(DrawList& drawList, const DrawItem& item)
{
    const Edges& edges = *item.node->clip;
    // An area from x 0 to 100 with a left edge of 10 and a right edge of 20 leaves 10 to 80.
    Rect inner{item.area.min + Vec2{edges.left, edges.bottom}, item.area.max - Vec2{edges.right, edges.top}};
    drawList.clips.push_back({item.toWorld, inner, item.clip});
    return int(drawList.clips.size()) - 1;
}

static void AddVisible(DrawList& drawList, const DrawItem& parent, Node& node)
{
    if (!node.Shown() || IsDestroyed(node))
        return;
    NodeGeometry geometry = GeometryIn({parent.toWorld, parent.area}, node);
    DrawItem item{&node,        geometry.toWorld, geometry.area, parent.alpha * node.alpha,
                  parent.layer, parent.order};
    bool namesLayer = !node.layer.empty();
    // Naming a layer drops the order added up from the parents. A node of order 1 below one of
    // order 2 gets 3, but 1 if it names a layer.
    if (namesLayer)
        item.layer = LayerOf(node, parent.layer), item.order = 0;
    item.order += node.order;
    item.treeIndex = int(drawList.items.size());
    // A node that names a layer or has an order other than 0 isn't cut by the clips around it.
    item.clip = namesLayer || node.order != 0 ? -1 : parent.clip;
    drawList.items.push_back(item);

    // Set after the item was stored, so the clip applies to the children and not to the node
    // itself.
    if (node.clip)
        item.clip = AddClip(drawList, item);
    for (Node* child : Engine::TreeOf(node).children)
        AddVisible(drawList, item, *child);
}

DrawList CollectVisibleNodes()
{
    static size_t usual = 0; // last number of nodes, to reserve memory
    DrawList drawList;
    drawList.items.reserve(usual);
    AddVisible(drawList, {}, Scene::Root());
    usual = drawList.items.size();
    auto isBelow = [](const DrawItem& a, const DrawItem& b) {
        return std::tie(a.layer, a.order, a.treeIndex) < std::tie(b.layer, b.order, b.treeIndex);
    };
    // Without layers and orders the walk already yields draw order, and sorting is skipped. As
    // treeIndex is unique, no two items compare equal and the result is always the same.
    if (!std::ranges::is_sorted(drawList.items, isBelow))
        std::ranges::sort(drawList.items, isBelow);
    return drawList;
}

std::vector<Ref<Node>> Scene::VisibleNodes()
{
    std::vector<Ref<Node>> nodes;
    for (const DrawItem& item : CollectVisibleNodes().items)
        nodes.push_back(item.node);
    return nodes;
}

} // namespace engine
