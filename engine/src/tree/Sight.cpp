#include "tree/Sight.h"

#include "Engine.h"
#include <algorithm>
#include <cmath>
#include <tuple>

namespace engine
{

Vec2 Transform::Inverse(Vec2 point) const
{
    Vec2 p = point - at;
    float size = x.x * y.y - x.y * y.x;
    return {(p.x * y.y - p.y * y.x) / size, (p.y * x.x - p.x * x.y) / size};
}

bool Sights::Cuts(int clip, Vec2 world) const
{
    for (; clip >= 0; clip = clips[clip].outer)
        if (!clips[clip].area.Contains(clips[clip].toWorld.Inverse(world)))
            return true;
    return false;
}

static int LayerNamed(const Node& node)
{
    auto found = std::find(Engine::layers.begin(), Engine::layers.end(), node.layer);
    if (found == Engine::layers.end())
        throw std::runtime_error(Engine::PathOf(node) + " names an unknown layer '" + node.layer + "'");
    return int(found - Engine::layers.begin());
}

static void Look(Sights& sights, const Sight& parent, Node& node)
{
    if (!node.Shown() || Engine::Marked(node))
        return;
    float angle = node.rotation * 3.14159265f / 180, cosine = std::cos(angle), sine = std::sin(angle);
    float width = node.scale * (node.mirrored ? -1 : 1);

    Sight sight{&node, {}, node.Area(), parent.alpha * node.alpha, parent.layer, parent.order};
    sight.clip = parent.clip;
    sight.toWorld = parent.toWorld * Transform{{cosine * width, sine * width},
                                               {-sine * node.scale, cosine * node.scale},
                                               node.position + Engine::HookOf(node)};
    if (!node.layer.empty())
    {
        sight.layer = LayerNamed(node);
        sight.order = 0;
    }
    sight.order += node.order;
    if (!node.layer.empty() || node.order != 0)
        sight.clip = -1;
    sight.place = int(sights.nodes.size());
    sights.nodes.push_back(sight);

    if (node.clip)
    {
        Rect inner{sight.area.min + Vec2{node.clip->left, node.clip->bottom},
                   sight.area.max - Vec2{node.clip->right, node.clip->top}};
        sights.clips.push_back({sight.toWorld, inner, sight.clip});
        sight.clip = int(sights.clips.size()) - 1;
    }
    for (Node* child : Engine::TreeOf(node).children)
        Look(sights, sight, *child);
}

Sights LookAround()
{
    Sights sights;
    Look(sights, {}, *Engine::root);
    std::sort(sights.nodes.begin(), sights.nodes.end(), [](const Sight& a, const Sight& b) {
        return std::tie(a.layer, a.order, a.place) < std::tie(b.layer, b.order, b.place);
    });
    return sights;
}

} // namespace engine
