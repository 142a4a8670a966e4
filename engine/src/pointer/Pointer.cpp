#include "Engine.h"
#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include "pointer/Touches.h"
#include "tree/DrawList.h"
#include <algorithm>

namespace engine
{

// A finger that is down (or the mouse button), and the nodes that get its events.
struct Touch
{
    Pointer pointer;
    Ref<Node> pressedNode, draggedNode;
    float pressedScale = 1; // of the pressed node, when it was pressed
    bool isInside = true;
    bool isDrag = false; // drags another node than the pressed one, so it doesn't click
};

static std::map<int, Touch> touches;
static Signal<Pointer> anyPress;
static Signal<Pointer> wheel;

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

bool Scene::IsPointerDown()
{
    return !touches.empty();
}

// ---------------------------------------------------------------- hit testing

static bool TakesPresses(const Node& node)
{
    return node.pressed.WasEverUsed() || node.released.WasEverUsed() || node.left.WasEverUsed() ||
           node.clicked.WasEverUsed();
}

static bool TakesDrags(const Node& node)
{
    return node.dragged.WasEverUsed();
}

// Ignores the nodes that are drawn before the one at the index `lowest`.
static Ref<Node> HitTestFrom(const DrawList& drawList, size_t lowest, Vec2 world)
{
    for (size_t i = drawList.items.size(); i-- > lowest;)
    {
        const DrawItem& item = drawList.items[i];
        bool takes = item.node->blocksPointer || TakesPresses(*item.node) || TakesDrags(*item.node);
        if (takes && NodeGeometry{item.toWorld, item.area}.Contains(world) &&
            !drawList.IsClipped(item.clip, world))
            return item.node;
    }
    return nullptr;
}

Ref<Node> Scene::HitTest(Vec2 world)
{
    return HitTestFrom(CollectVisibleNodes(), 0, world);
}

static Ref<Node> FindAncestor(Ref<Node> node, bool (*accepts)(const Node&))
{
    while (node && !accepts(*node))
        node = node->Parent();
    return node;
}

// ---------------------------------------------------------------- the back key

// Whether nodes that don't belong to this one take the presses on its center and near two corners. Spots off
// the screen are ignored. A small window above the node doesn't count.
static bool IsCovered(const DrawList& drawList, size_t index)
{
    const DrawItem& item = drawList.items[index];
    for (float part : {0.5f, 0.2f, 0.8f})
    {
        const Vec2 spot = item.toWorld(item.area.min + item.area.Size() * part);
        if (!Scene::Root().Area().Contains(spot))
            continue;
        const Ref<Node> hit = HitTestFrom(drawList, index, spot);
        if (!hit || IsInBranch(*hit, *item.node))
            return false;
    }
    return true;
}

void Scene::PressBackKey()
{
    const DrawList drawList = CollectVisibleNodes();
    for (size_t i = drawList.items.size(); i-- > 0;)
        if (Node& node = *drawList.items[i].node; node.backKey.WasEverUsed() && !IsCovered(drawList, i))
            return node.backKey();
}

// ---------------------------------------------------------------- input from the host

void Scene::Press(Vec2 world, int id)
{
    Ref<Node> node = HitTest(world);
    Touch touch{{id, world, world, {}}, FindAncestor(node, TakesPresses), FindAncestor(node, TakesDrags)};
    if (touch.pressedNode)
        touch.pressedScale = touch.pressedNode->scale;
    touches[id] = touch;
    anyPress(touch.pointer);
    if (!touch.pressedNode.IsNullOrDestroyed())
        touch.pressedNode->pressed(touch.pointer);
}

// How far a finger may slip during a tap, in canvas units.
static float TouchSlop()
{
    constexpr float Millimeters = 1.4f, MillimetersPerInch = 25.4f;
    const Device& device = ThisDevice();
    return std::max(20.f, Millimeters / MillimetersPerInch * device.dpi * device.UnitsPerPixel());
}

void Scene::Drag(Vec2 world, int id)
{
    auto found = touches.find(id);
    if (found == touches.end())
        return;
    Touch& touch = found->second;
    touch.pointer.moved = world - touch.pointer.at;
    touch.pointer.at = world;
    if (touch.draggedNode && touch.draggedNode != touch.pressedNode &&
        Length(world - touch.pointer.pressedAt) >= TouchSlop())
        touch.isDrag = true;
    bool wasInside = touch.isInside;
    touch.isInside = !touch.pressedNode.IsNullOrDestroyed() && GeometryOf(*touch.pressedNode).Contains(world);

    Touch now = touch; // a copy, as a listener may end the touch
    if (wasInside && !now.isInside && !now.pressedNode.IsNullOrDestroyed())
        now.pressedNode->left(now.pointer);
    if (!now.draggedNode.IsNullOrDestroyed())
        now.draggedNode->dragged(now.pointer);
}

// Whether the pointer is on the pressed node. One that shrinks while it is pressed can still be hit where it
// was before.
static bool IsOnPressedNode(const Touch& touch)
{
    const Ref<Node>& node = touch.pressedNode;
    if (node.IsNullOrDestroyed())
        return false;
    const Vec2 local = node->ToLocal(touch.pointer.at) * (node->scale / touch.pressedScale);
    return FindAncestor(Scene::HitTest(node->ToWorld(local)), TakesPresses) == node;
}

void Scene::Release(Vec2 world, int id)
{
    auto found = touches.extract(id);
    if (!found)
        return;
    Touch touch = found.mapped();
    touch.pointer.moved = world - touch.pointer.at;
    touch.pointer.at = world;
    bool clicks = !touch.isDrag && IsOnPressedNode(touch);
    if (!touch.pressedNode.IsNullOrDestroyed())
        touch.pressedNode->released(touch.pointer);
    if (clicks && !touch.pressedNode.IsNullOrDestroyed() && touch.pressedNode->clickable)
        touch.pressedNode->clicked(touch.pointer);
}

} // namespace engine
