/*
 * Lists the visible nodes in the order of drawing. Look walks the tree from the root and hands
 * layer, order, alpha and clip down from parent to child; CollectVisibleNodes then sorts the
 * result. Clips are kept in a list of their own and refer to each other by index, which Cuts
 * follows outwards.
 */
#include "tree/Sight.h"
#include "Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "tree/Destruction.h"
#include "tree/Names.h"
#include <algorithm>
#include <set>
#include <tuple>

namespace engine
{

static std::vector<std::string> layers{"Default"};

void Scene::SetLayers(std::vector<std::string> names)
{
    layers = std::move(names);
}

// The index in `layers` is the rank in drawing. An unknown name keeps the parent's layer and is
// logged once, not in every frame.
static int LayerOf(const Node& node, int parent)
{
    auto found = std::ranges::find(layers, node.layer);
    if (found != layers.end())
        return int(found - layers.begin());
    static std::set<std::string> complaints;
    if (complaints.insert(node.layer).second)
        Log::Error(PathOf(node) + " names an unknown layer '" + node.layer + "'");
    return parent;
}

bool DrawList::Cuts(int clip, Vec2 world) const
{
    for (; clip >= 0; clip = clips[clip].outer)
        if (!Place{clips[clip].toWorld, clips[clip].area}.Contains(world))
            return true;
    return false;
}

static int AddClip(DrawList& sights, const Sight& sight)
{
    // The edges shrink the area: 0 to 100 with 10 left and 20 right clips to 10 to 80.
    const Edges& edges = *sight.node->clip;
    Rect inner{sight.area.min + Vec2{edges.left, edges.bottom},
               sight.area.max - Vec2{edges.right, edges.top}};
    sights.clips.push_back({sight.toWorld, inner, sight.clip});
    return int(sights.clips.size()) - 1;
}

static void Look(DrawList& sights, const Sight& parent, Node& node)
{
    if (!node.Shown() || IsDestroyed(node))
        return;
    Place place = PlaceIn({parent.toWorld, parent.area}, node);
    Sight sight{&node, place.toWorld, place.area, parent.alpha * node.alpha, parent.layer, parent.order};
    bool namesLayer = !node.layer.empty();
    // A named layer starts counting orders afresh; otherwise they add up, so 1 below a parent of 2
    // is 3.
    if (namesLayer)
        sight.layer = LayerOf(node, parent.layer), sight.order = 0;
    sight.order += node.order;
    sight.place = int(sights.nodes.size());
    // A node with its own layer or order is drawn apart from its parent, so the clips above don't
    // cut it.
    sight.clip = namesLayer || node.order != 0 ? -1 : parent.clip;
    sights.nodes.push_back(sight);

    // Comes after the push, so a node's clip cuts its children but not the node itself.
    if (node.clip)
        sight.clip = AddClip(sights, sight);
    for (Node* child : Engine::TreeOf(node).children)
        Look(sights, sight, *child);
}

DrawList CollectVisibleNodes()
{
    static size_t usual = 0; // last number of nodes, to reserve memory
    DrawList sights;
    sights.nodes.reserve(usual);
    Look(sights, {}, Scene::Root());
    usual = sights.nodes.size();
    auto isBelow = [](const Sight& a, const Sight& b) {
        // `place` is unique, so equal layers and orders keep the order of the tree without a
        // stable sort.
        return std::tie(a.layer, a.order, a.place) < std::tie(b.layer, b.order, b.place);
    };
    if (!std::ranges::is_sorted(sights.nodes, isBelow))
        std::ranges::sort(sights.nodes, isBelow);
    return sights;
}

std::vector<Ref<Node>> Scene::VisibleNodes()
{
    std::vector<Ref<Node>> nodes;
    for (const Sight& sight : CollectVisibleNodes().nodes)
        nodes.push_back(sight.node);
    return nodes;
}

} // namespace engine
