#include "Engine.h"
#include "engine/core/Scene.h"
#include "pointer/Touches.h"
#include "tree/Sight.h"

namespace engine
{

// A finger that is down (or the mouse button), and the nodes that get its events.
struct Touch
{
    Pointer pointer;
    Ref<Node> presser, dragger;
    bool isInside = true;
    bool isDrag = false; // drags another node than the pressed one, so it doesn't click
};

static std::map<int, Touch> touches;
static Signal<Pointer> anyPress;
static Signal<Pointer> wheel;
static Signal<> backKey;

void ResetTouches()
{
    touches.clear();
}

Signal<Pointer>& Scene::PointerPressed()
{
    return anyPress;
}

Signal<Pointer>& Scene::Wheel()
{
    return wheel;
}

Signal<>& Scene::BackKey()
{
    return backKey;
}

bool Scene::IsPointerDown()
{
    return !touches.empty();
}

// ---------------------------------------------------------------- hit testing

static bool TakesPresses(const Node& node)
{
    return node.pressed.Known() || node.released.Known() || node.left.Known() || node.clicked.Known();
}

static bool TakesDrags(const Node& node)
{
    return node.dragged.Known();
}

Ref<Node> Scene::HitTest(Vec2 world)
{
    DrawList sights = CollectVisibleNodes();
    for (size_t i = sights.nodes.size(); i-- > 0;)
    {
        const Sight& sight = sights.nodes[i];
        bool takes = sight.node->blocks || TakesPresses(*sight.node) || TakesDrags(*sight.node);
        if (takes && Place{sight.toWorld, sight.area}.Contains(world) && !sights.Cuts(sight.clip, world))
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

// ---------------------------------------------------------------- input from the host

void Scene::Press(Vec2 world, int id)
{
    Ref<Node> node = HitTest(world);
    Touch touch{{id, world, world, {}}, Climb(node, TakesPresses), Climb(node, TakesDrags)};
    touches[id] = touch;
    anyPress(touch.pointer);
    if (!touch.presser.Ending())
        touch.presser->pressed(touch.pointer);
}

void Scene::Drag(Vec2 world, int id)
{
    auto found = touches.find(id);
    if (found == touches.end())
        return;
    Touch& touch = found->second;
    touch.pointer.moved = world - touch.pointer.at;
    touch.pointer.at = world;
    if (touch.dragger && !(touch.dragger == touch.presser) && Length(world - touch.pointer.pressedAt) >= 20)
        touch.isDrag = true;
    bool wasInside = touch.isInside;
    touch.isInside = !touch.presser.Ending() && PlaceOf(*touch.presser).Contains(world);

    Touch now = touch; // a copy, as a listener may end the touch
    if (wasInside && !now.isInside && !now.presser.Ending())
        now.presser->left(now.pointer);
    if (!now.dragger.Ending())
        now.dragger->dragged(now.pointer);
}

void Scene::Release(Vec2 world, int id)
{
    auto found = touches.extract(id);
    if (!found)
        return;
    Touch touch = found.mapped();
    touch.pointer.moved = world - touch.pointer.at;
    touch.pointer.at = world;
    bool clicks =
        !touch.presser.Ending() && !touch.isDrag && Climb(HitTest(world), TakesPresses) == touch.presser;
    if (!touch.presser.Ending())
        touch.presser->released(touch.pointer);
    if (clicks && !touch.presser.Ending() && touch.presser->usable)
        touch.presser->clicked(touch.pointer);
}

} // namespace engine
