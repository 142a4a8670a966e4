#pragma once

#include "tree/Places.h"

namespace engine
{

// A visible node as it lies on the canvas.
struct Sight
{
    Node* node = nullptr;
    Transform toWorld;                   // from points that are seen from its pivot
    Rect area;                           // Node::Area
    float alpha = 1;                     // with that of all above
    int layer = 0, order = 0, place = 0; // the order of drawing: by layer, then order, then place
    int clip = -1;                       // the place of the innermost clip that cuts it in Sights::clips
};

struct Sights
{
    struct Clip
    {
        Transform toWorld;
        Rect area;
        int outer = -1;
    };

    std::vector<Sight> nodes; // from the back to the front
    std::vector<Clip> clips;

    bool Cuts(int clip, Vec2 world) const; // is the point beyond that clip or one around it?
};

// All that can be seen below the root. Drawing and touching both go by it.
Sights LookAround();

} // namespace engine
