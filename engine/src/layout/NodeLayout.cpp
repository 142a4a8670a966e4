/*
 * Lays out a node and what is shown below it. LayOut hands the children that take part to a line
 * or a grid, whose code calls LayOut for each of them, and then visits the rest itself; a free
 * node fits its text first. FitToContent applies maxSize for text, lines and grids alike.
 */
#include "layout/NodeLayout.h"
#include "Engine.h"
#include "layout/Line.h"
#include "tree/Destruction.h"
#include <algorithm>

namespace engine
{

// A maxSize of 0 or less sets no limit: content of 300 becomes 200 with a limit of 200 and stays
// 300 with 0.
void FitToContent(Node& node, Vec2 size)
{
    auto upTo = [](float most, float length) { return most > 0 ? std::min(most, length) : length; };
    if (node.fitsWidth)
        node.SetWidth(upTo(node.maxSize.x, size.x));
    if (node.fitsHeight)
        node.SetHeight(upTo(node.maxSize.y, size.y));
}

static void FitToText(Node& node)
{
    if (node.fitsWidth)
        FitToContent(node, node.TextSize());
    // Measured at the width just set, which maxSize may have cut, so that the height covers all
    // wrapped lines.
    if (node.fitsHeight)
        FitToContent(node, {node.Area().Size().x, node.TextSize(node.Area().Size().x).y});
}

static int PerLine(const Layout& layout, float room)
{
    if (layout.perLine > 0)
        return layout.perLine;
    float fitting = (room + layout.spacing) / (layout.cell.x + layout.spacing);
    // The cap keeps the conversion to int defined if cell and spacing are 0 and the quotient is
    // infinite; if it is not a number, the test fails and gives 1.
    return fitting >= 1 ? int(std::min(fitting, 1000.f)) : 1;
}

static void LayOutGrid(Node& node, const std::vector<Node*>& children)
{
    const Layout& layout = node.layout;
    const Edges& padding = layout.padding;
    int perLine = PerLine(layout, node.Area().Size().x - padding.left - padding.right);
    int lines = (int(children.size()) + perLine - 1) / perLine;
    auto length = [&](int count, float cell) {
        // Without children, lines is 0 and the formula alone would give -spacing.
        return std::max(0.f, count * (cell + layout.spacing) - layout.spacing);
    };
    FitToContent(node, {length(perLine, layout.cell.x) + padding.left + padding.right,
                        length(lines, layout.cell.y) + padding.bottom + padding.top});

    Rect area = node.Area();
    Vec2 first{area.min.x + padding.left, area.max.y - padding.top - layout.cell.y};
    Vec2 step = layout.cell + Vec2{layout.spacing, layout.spacing};
    for (int i = 0; i < int(children.size()); ++i)
    {
        Node& child = *children[i];
        child.SetWidth(layout.cell.x);
        child.SetHeight(layout.cell.y);
        LayOut(child);
        PutAt(child, first + Vec2{float(i % perLine) * step.x, float(i / perLine) * -step.y});
    }
}

static void LayOutChildren(Node& node)
{
    std::vector<Node*> children;
    for (Node* child : Engine::TreeOf(node).children)
        if (child->inLayout && child->Shown() && !IsDestroyed(*child))
            children.push_back(child);
    if (node.layout.reversed)
        std::ranges::reverse(children);
    if (node.layout.kind == Layout::Grid)
        LayOutGrid(node, children);
    else
        LayOutLine(node, children);
}

void LayOut(Node& node)
{
    bool isFree = node.layout.kind == Layout::Free;
    if (!isFree)
        LayOutChildren(node);
    else if (node.fitsWidth || node.fitsHeight)
        FitToText(node);
    // The children left out here already had their LayOut call from the line or the grid.
    for (Node* child : Engine::TreeOf(node).children)
        if ((isFree || !child->inLayout) && child->Shown() && !IsDestroyed(*child))
            LayOut(*child);
}

void Node::LayOutNow()
{
    LayOut(*this);
}

} // namespace engine
