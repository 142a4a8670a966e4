#pragma once

#include "engine/values/Rect.h"

namespace engine
{

// Layout of a node's visible children as a row, column or grid. `Free` leaves their positions unchanged.
struct Layout
{
    enum Kind : int { Free, Row, Column, Grid } kind = Free;
    float spacing = 0;
    Edges padding;
    Vec2 align{0.5f, 0.5f}; // Row, Column: alignment in the spare room; 0, 0 is the lower left
    enum Gaps : int { Fixed, Between, Around, Evenly } gaps = Fixed; // Row, Column: CSS justify-content
    bool stretches = false; // Row, Column: children get the full height of the row or width of the column
    bool reversed = false;  // last child first, for right-to-left languages
    Vec2 cell{100, 100};    // Grid: the size of each child
    int perLine = 0;        // Grid: number of columns; 0: as many as fit

    void Fields(auto& field)
    {
        field("kind", kind), field("spacing", spacing), field("padding", padding), field("align", align);
        field("gaps", gaps), field("stretches", stretches), field("reversed", reversed);
        field("cell", cell), field("perLine", perLine);
    }
};

} // namespace engine
