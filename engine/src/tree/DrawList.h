#pragma once

#include "tree/NodeGeometry.h"

namespace engine
{

// A visible node with its transform, opacity and draw order.
struct DrawItem
{
    Node* node = nullptr;
    Transform toWorld;                       // from points relative to its pivot
    Rect area;                               // Node::Area
    float alpha = 1;                         // multiplied by that of all parents
    int layer = 0, order = 0, treeIndex = 0; // draw order: by layer, then order, then place in the tree
    int clip = -1; // index of the innermost clip around it in DrawList::clips; -1: none
};

struct DrawList
{
    struct Clip
    {
        Transform toWorld;
        Rect area;
        int outer = -1; // index of the clip around it; -1: none
    };

    std::vector<DrawItem> items; // in draw order, back to front
    std::vector<Clip> clips;

    bool IsClipped(int clip, Vec2 world) const; // whether that clip or one around it hides the point
};

// Collects all visible nodes, for drawing and for hit tests.
DrawList CollectVisibleNodes();

} // namespace engine
