#include "Engine.h"
#include "tree/Sight.h"

namespace engine
{

static bool TakesPresses(const Node& node)
{
    return node.pressed.Known() || node.released.Known() || node.left.Known() || node.clicked.Known();
}

Ref<Node> Scene::NodeAt(Vec2 world)
{
    Sights sights = LookAround();
    for (size_t i = sights.nodes.size(); i-- > 0;)
    {
        const Sight& sight = sights.nodes[i];
        bool takes = sight.node->blocks || TakesPresses(*sight.node) || sight.node->dragged.Known();
        if (takes && sight.area.Contains(sight.toWorld.Inverse(world)) && !sights.Cuts(sight.clip, world))
            return sight.node;
    }
    return nullptr;
}

static Ref<Node> Climb(Ref<Node> node, bool (*accepts)(const Node&))
{
    while (node && !accepts(*node))
        node = node->Parent();
    return node;
}

static Ref<Node> PresserAt(Vec2 world)
{
    return Climb(Scene::NodeAt(world), TakesPresses);
}

static Signal<Pointer> anyPress;
static Signal<> backKey;

Signal<Pointer>& Scene::AnyPress()
{
    return anyPress;
}
Signal<>& Scene::BackKey()
{
    return backKey;
}
bool Scene::Touched()
{
    return !Engine::touches.empty();
}

void Scene::Press(Vec2 world, int id)
{
    Touch touch{{id, world, world, {}}, PresserAt(world), {}};
    touch.dragger = Climb(NodeAt(world), [](const Node& node) { return node.dragged.Known(); });
    Engine::touches[id] = touch;
    anyPress(touch.pointer);
    if (touch.presser)
        touch.presser->pressed(touch.pointer);
}

void Scene::Drag(Vec2 world, int id)
{
    Touch& touch = Engine::touches[id];
    touch.pointer.moved = world - touch.pointer.at;
    touch.pointer.at = world;
    Pointer pointer = touch.pointer;
    Ref<Node> presser = touch.presser, dragger = touch.dragger;
    if (dragger && !(dragger == presser) && Length(world - pointer.pressedAt) >= 20)
        touch.isDrag = true;
    bool inside = presser && presser->Area().Contains(presser->ToLocal(world));
    bool leaves = std::exchange(touch.inside, inside) && !inside;
    if (presser && leaves)
        presser->left(pointer);
    if (dragger)
        dragger->dragged(pointer);
}

void Scene::Release(Vec2 world, int id)
{
    Touch touch = Engine::touches[id];
    Engine::touches.erase(id);
    touch.pointer.at = world;
    Ref<Node> presser = touch.presser;
    bool clicks = presser && !touch.isDrag && PresserAt(world) == presser;
    if (presser)
        presser->released(touch.pointer);
    if (presser && presser->usable && clicks)
        presser->clicked(touch.pointer);
}

} // namespace engine
