/*
 * Lays out the children of one row or column in passes over a shared Line. Children that don't
 * grow are measured first and add to used; the growing ones divide what is left; then the node
 * fits its content, and Place sets the positions. The order is fixed, as each pass reads sizes
 * that the earlier ones settled.
 */
#include "layout/Line.h"
#include "layout/NodeLayout.h"
#include "tree/NodeGeometry.h"
#include <algorithm>

namespace engine
{

// Lays out a row or a column: "along" is the main axis, "across" the cross axis.
struct Line
{
    Node& node;
    const std::vector<Node*>& children;
    const Layout& layout = node.layout;
    bool isRow = layout.kind == Layout::Row;
    // Starts with the spacing alone; Measure adds the length of each child.
    float used = children.empty() ? 0 : layout.spacing * float(children.size() - 1); // on the main axis

    float Along(Vec2 v) const { return isRow ? v.x : v.y; }
    float Across(Vec2 v) const { return isRow ? v.y : v.x; }
    void SetAlong(Node& child, float length) const
    {
        isRow ? child.SetWidth(length) : child.SetHeight(length);
    }
    void SetAcross(Node& child, float length) const
    {
        isRow ? child.SetHeight(length) : child.SetWidth(length);
    }

    // Computed anew on each call, since FitToContent can resize the node between two uses.
    Rect Inner() const
    {
        Rect area = node.Area();
        const Edges& padding = layout.padding;
        return {area.min + Vec2{padding.left, padding.bottom}, area.max - Vec2{padding.right, padding.top}};
    }

    void Measure(Node& child)
    {
        // Set before LayOut, so that the child's content is laid out for its stretched size.
        if (layout.stretches)
            SetAcross(child, Across(Inner().Size()));
        LayOut(child);
        used += Along(child.Area().Size());
    }

    // Distributes the spare room among the children that set Node::grow.
    void Grow()
    {
        // room is taken before the loop, because Measure raises used with each child and would
        // shrink the share of the next.
        float shares = 0, room = std::max(0.f, Along(Inner().Size()) - used);
        for (const Node* child : children)
            shares += child->grow;
        for (Node* child : children)
            if (child->grow > 0)
            {
                SetAlong(*child, room * child->grow / shares);
                Measure(*child);
            }
    }

    void FitToContent()
    {
        float widest = 0;
        for (const Node* child : children)
            widest = std::max(widest, Across(child->Area().Size()));
        const Edges& padding = layout.padding;
        const Vec2 size = isRow ? Vec2{used, widest} : Vec2{widest, used};
        engine::FitToContent(node, size + Vec2{padding.left + padding.right, padding.bottom + padding.top});
    }

    // Free space: before the first child, and between any two children.
    struct Gap
    {
        float before = 0, between = 0;
    };
    // With 120 free and three children, Between gives 0 and 60, Around 20 and 40, and the default
    // 30 and 30. Fixed adds nothing between the children and shifts them together by align.
    Gap Spread(float free) const
    {
        const float count = float(children.size());
        if (layout.gaps == Layout::Fixed)
            return {free * (isRow ? layout.align.x : 1 - layout.align.y)};
        // Between would divide by zero for a single child.
        if (count < 2)
            return {};
        switch (layout.gaps)
        {
        case Layout::Between:
            return {0, free / (count - 1)};
        case Layout::Around:
            return {free / count / 2, free / count};
        default:
            return {free / (count + 1), free / (count + 1)};
        }
    }

    void Place()
    {
        const Rect inner = Inner();
        const Gap gap = Spread(Along(inner.Size()) - used);
        float at = isRow ? inner.min.x + gap.before : inner.max.y - gap.before;
        for (Node* child : children)
        {
            Vec2 size = child->Area().Size(), rest = inner.Size() - size;
            if (isRow)
                PutAt(*child, {at, inner.min.y + rest.y * layout.align.y});
            else
                PutAt(*child, {inner.min.x + rest.x * layout.align.x, at - size.y});
            at += (isRow ? 1 : -1) * (Along(size) + layout.spacing + gap.between);
        }
    }
};

void LayOutLine(Node& node, const std::vector<Node*>& children)
{
    Line line{node, children};
    // The exact opposite of the test in Grow, so each child is measured once, even if its grow is
    // not a number.
    for (Node* child : children)
        if (!(child->grow > 0))
            line.Measure(*child);
    line.Grow();
    line.FitToContent();
    line.Place();
}

void PutAt(Node& child, Vec2 corner)
{
    child.position = corner - child.Area().min - AnchorPointOf(child);
}

} // namespace engine
