#pragma once

#include "drawing/Canvas.h"
#include <list>
#include <optional>
#include <unordered_map>

namespace engine
{

// Cache of all drawings that were rasterized for one canvas. Those that are no longer used are evicted.
//
// A motif that is shown for the first time is rasterized within the frame. When its size changes, an
// existing drawing is scaled until the new one is ready, which is rasterized in the spare time of later
// frames. So is a small placeholder of each sprite, to spare the frame in which it first appears.
class RasterCache
{
public:
    explicit RasterCache(Canvas& canvas) : _canvas(canvas) {}

    // Returns the drawing for exactly this size and rotation. Of a large one, only the `visible` part of its
    // bounding box is rasterized.
    const Drawing& Exact(const std::shared_ptr<const Drawable>& motif, const Spot& spot,
                         const SDL_Rect& visible);

    // For something that is growing or rotating: returns an upright drawing that can be scaled to `size`. It
    // is rasterized once, in its `usual` size, and not in every frame.
    const Drawing& Rough(const std::shared_ptr<const Drawable>& motif, Vec2 size, Vec2 usual);

    void Finish(); // ends the frame: rasterizes what has no placeholder

    // Does a little of the pending work, at `unit` pixels per canvas unit. Returns false if none is left.
    bool PrerenderStep(float unit);

private:
    // All drawings of one motif.
    struct Sheet
    {
        std::shared_ptr<const Drawable> motif;
        std::list<Drawing> sizes;
        std::optional<Drawing> small; // the placeholder
    };

    // A drawing that is rasterized ahead, a few rows per call.
    struct Work
    {
        std::shared_ptr<const Drawable> motif;
        Drawing drawing;
        bool isSmall = false;
        Bitmap bitmap{drawing.part.w, drawing.part.h};
        int rows = 0; // rasterized so far
    };

    Sheet& SheetOf(const std::shared_ptr<const Drawable>& motif);
    const Drawing& Use(Sheet& sheet, Drawing& drawing, const SDL_Rect& visible);
    void Forget();

    bool ChooseShown();
    bool ChooseSmall(float unit);
    void Keep(Work work);

    Canvas& _canvas;
    std::unordered_map<const Drawable*, Sheet> _sheets;
    std::vector<std::pair<const Drawable*, Drawing*>> _urgent; // to be rasterized within this frame
    std::optional<Work> _work;                                 // in progress
    std::optional<std::vector<std::string>> _sprites;          // not prepared yet; nullopt: not listed yet
    long _frame = 0;
};

} // namespace engine
