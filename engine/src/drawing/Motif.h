#pragma once

#include "drawing/Owned.h"
#include "engine/core/Vec2.h"
#include <cairo.h>
#include <functional>

namespace engine
{

using Surface = Owned<cairo_surface_t, cairo_surface_destroy>;
using Context = Owned<cairo_t, cairo_destroy>;

// Draws into a context whose unit is a pixel, y down. Runs on any thread.
using Brush = std::function<void(cairo_t*)>;

// What can be drawn sharply at any size: a sprite, a text.
class Motif
{
public:
    virtual ~Motif() = default;

    // Fills what lies between 0, 0 and `pixels`. The brush may use this motif.
    virtual Brush BrushFor(Vec2 pixels) const = 0;
};

} // namespace engine
