/*
 * Sizes and places the nodes of a tree. Engine::LayOut sorts a node's shown children into those
 * that its layout places and the others, leaves the first to LayOutLine or LayOutGrid and calls
 * itself for the rest. Both functions call back into Engine::LayOut before they place a child,
 * because that can change the child's size.
 */
#include "Engine.h"
#include <algorithm>

namespace engine
{

static void PlaceAt(Node& child, Vec2 corner) // its lower left, seen from the parent's pivot
{
    Vec2 size = child.Area().Size();
    child.position = corner + Vec2{size.x * child.pivot.x, size.y * child.pivot.y} - Engine::HookOf(child);
}

static void LayOutLine(Node& node, const std::vector<Ref<Node>>& children)
{
    const Layout& layout = node.layout;
    const Edges& pad = layout.padding;
    bool isRow = layout.kind == Layout::Row;
    auto along = [&](Vec2 v) { return isRow ? v.x : v.y; };
    auto across = [&](Vec2 v) { return isRow ? v.y : v.x; };
    auto setAlong = [&](Node& child, float length) {
        isRow ? child.SetWidth(length) : child.SetHeight(length);
    };

    Vec2 padding{pad.left + pad.right, pad.bottom + pad.top};
    // size() - 1 is unsigned and would wrap around to a huge number without children.
    float used = children.empty() ? 0 : layout.spacing * (children.size() - 1), shares = 0;
    for (const Ref<Node>& child : children)
    {
        Vec2 inner = node.Area().Size() - padding;
        if (layout.stretches)
            isRow ? child->SetHeight(inner.y) : child->SetWidth(inner.x);
        shares += child->share;
        // Children with a share wait for the second loop, when used holds the lengths of all the
        // others.
        if (child->share > 0)
            continue;
        Engine::LayOut(*child);
        used += along(child->Area().Size());
    }
    float room = std::max(0.f, along(node.Area().Size() - padding) - used), widest = 0;
    for (const Ref<Node>& child : children)
    {
        if (child->share > 0)
        {
            // room is what the others and the spacing leave: 300 among shares of 1 and 2 gives 100
            // and 200.
            setAlong(*child, room * child->share / shares);
            Engine::LayOut(*child);
            used += along(child->Area().Size());
        }
        widest = std::max(widest, across(child->Area().Size()));
    }
    Vec2 needed = (isRow ? Vec2{used, widest} : Vec2{widest, used}) + padding;
    if (node.hugsWidth)
        node.SetWidth(needed.x);
    if (node.hugsHeight)
        node.SetHeight(needed.y);

    // Read again here, as hugging may just have resized the node.
    Rect area = node.Area();
    Rect inner{area.min + Vec2{pad.left, pad.bottom}, area.max - Vec2{pad.right, pad.top}};
    float free = along(inner.Size()) - used;
    // y points up, so a column runs downwards from its start: with 100 free, align.y 1 starts at
    // the top edge and 0 starts 100 lower.
    float at = isRow ? inner.min.x + free * layout.align.x : inner.max.y - free * (1 - layout.align.y);
    for (const Ref<Node>& child : children)
    {
        Vec2 size = child->Area().Size();
        Vec2 rest = inner.Size() - size;
        if (isRow)
            PlaceAt(*child, {at, inner.min.y + rest.y * layout.align.y});
        else
            PlaceAt(*child, {inner.min.x + rest.x * layout.align.x, at - size.y});
        at += (isRow ? 1 : -1) * (along(size) + layout.spacing);
    }
}

static void LayOutGrid(Node& node, const std::vector<Ref<Node>>& children)
{
    const Layout& layout = node.layout;
    const Edges& pad = layout.padding;
    // n cells have n - 1 gaps, so one extra spacing makes the division come out: 320 wide with
    // cells of 100 and spacing 10 is 330 / 110, 3 per line.
    float room = node.Area().Size().x - pad.left - pad.right + layout.spacing;
    int perLine = layout.perLine ? layout.perLine : std::max(1, int(room / (layout.cell.x + layout.spacing)));
    // Rounds up: 7 children at 3 per line need 9 / 3 lines.
    int lines = (int(children.size()) + perLine - 1) / perLine;
    auto length = [&](int count, float cell) { return count * (cell + layout.spacing) - layout.spacing; };
    if (node.hugsHeight)
        node.SetHeight(length(lines, layout.cell.y) + pad.bottom + pad.top);
    if (node.hugsWidth)
        node.SetWidth(length(perLine, layout.cell.x) + pad.left + pad.right);
    Rect area = node.Area();
    for (int i = 0; i < int(children.size()); ++i)
    {
        children[i]->SetWidth(layout.cell.x);
        children[i]->SetHeight(layout.cell.y);
        Engine::LayOut(*children[i]);
        PlaceAt(*children[i],
                {area.min.x + pad.left + i % perLine * (layout.cell.x + layout.spacing),
                 area.max.y - pad.top - i / perLine * (layout.cell.y + layout.spacing) - layout.cell.y});
    }
}

void Engine::LayOut(Node& node)
{
    std::vector<Ref<Node>> placed, others;
    for (const Ref<Node>& child : node.Children())
        if (child->Shown())
            (node.layout.kind != Layout::Free && child->placed ? placed : others).push_back(child);
    if (node.layout.kind == Layout::Free)
    {
        // The width comes first, because the text's height depends on the width it wraps at.
        if (node.hugsWidth)
            node.SetWidth(node.TextSize().x);
        if (node.hugsHeight)
            node.SetHeight(node.TextSize(node.Area().Size().x).y);
    }
    if (node.layout.reversed)
        std::reverse(placed.begin(), placed.end());
    if (node.layout.kind == Layout::Grid)
        LayOutGrid(node, placed);
    else if (node.layout.kind != Layout::Free)
        LayOutLine(node, placed);
    for (const Ref<Node>& child : others)
        LayOut(*child);
}

void Engine::LayOutAll()
{
    LayOut(*root);
}

void Node::LayOutNow()
{
    Engine::LayOut(*this);
}

} // namespace engine
