#pragma once

#include "drawing/Owned.h"
#include "engine/values/Vec2.h"
#include <cairo.h>
#include <functional>

namespace engine
{

using Surface = Owned<cairo_surface_t, cairo_surface_destroy>;
using Context = Owned<cairo_t, cairo_destroy>;

// Draws into a cairo context, in pixels, y down. Must be callable from any thread.
using Brush = std::function<void(cairo_t*)>;

// Something that can be rasterized at any size: a sprite or a text.
class Drawable
{
public:
    virtual ~Drawable() = default;

    // Returns a brush that fills the area from 0, 0 to `pixels`. The Drawable must outlive it.
    virtual Brush BrushFor(Vec2 pixels) const = 0;
};

} // namespace engine
