#pragma once

#include "drawing/Canvas.h"
#include <list>
#include <unordered_map>

namespace engine
{

// All that was drawn for one canvas. What has long been unused goes. New ones are complete after Finish.
class Drawings
{
public:
    explicit Drawings(Canvas& canvas) : _canvas(canvas) {}

    // For exactly these sides. Of a large one only what is visible needs to be drawn, seen from its box.
    const Drawing& Exact(const std::shared_ptr<const Motif>& motif, const Spot& spot,
                         const SDL_Rect& visible);

    // For something that changes its size or turns: an upright one that can be stretched to that size. It is
    // not drawn in every frame, but once in its `usual` size.
    const Drawing& Rough(const std::shared_ptr<const Motif>& motif, Vec2 size, Vec2 usual);

    void Finish();

private:
    struct Sheet
    {
        std::shared_ptr<const Motif> motif;
        std::list<Drawing> sizes;
    };

    const Drawing& Use(Sheet& sheet, Drawing& drawing, const SDL_Rect& visible);
    void Forget();

    Canvas& _canvas;
    std::unordered_map<const Motif*, Sheet> _sheets;
    std::vector<std::pair<const Motif*, Drawing*>> _waiting; // to be drawn
    long _frame = 0;
};

} // namespace engine
