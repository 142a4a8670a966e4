#pragma once

#include "drawing/Canvas.h"
#include <list>
#include <optional>
#include <unordered_map>

namespace engine
{

// Cache of all sprites and texts that were rasterized for one canvas. Unused ones are evicted.
//
// A text or sprite that is shown for the first time is rasterized within the frame. When its size changes,
// the existing raster is scaled until the new one is ready, which is rasterized in the idle time of later
// frames. So is a small placeholder of each sprite, which is scaled in the frame where it first appears.
class RasterCache
{
public:
    explicit RasterCache(Canvas& canvas) : _canvas(canvas) {}

    // Returns the raster for exactly this size and rotation. Of a large one, only the `visible` part of its
    // bounding box is rasterized.
    const Raster& Exact(const std::shared_ptr<const Drawable>& drawable, const Quad& quad,
                        const SDL_Rect& visible);

    // For something that is growing or rotating: returns an upright raster that can be scaled to `size`. It
    // is rasterized once, in its `usual` size, and not in every frame.
    const Raster& Rough(const std::shared_ptr<const Drawable>& drawable, Vec2 size, Vec2 usual);

    void Finish(); // ends the frame: rasterizes what has no placeholder

    // Does a little of the pending work, at `unit` pixels per canvas unit. Returns false if none is left.
    bool PrerenderStep(float unit);

private:
    // All rasters of one Drawable.
    struct Entry
    {
        std::shared_ptr<const Drawable> drawable;
        std::list<Raster> rasters;
        std::optional<Raster> placeholder;
    };

    // A raster that is prepared for later frames, a few rows per call.
    struct Work
    {
        std::shared_ptr<const Drawable> drawable;
        Raster raster;
        bool isPlaceholder = false;
        Bitmap bitmap{raster.part.w, raster.part.h};
        int rows = 0; // rasterized so far
    };

    Entry& EntryOf(const std::shared_ptr<const Drawable>& drawable);
    const Raster& Use(Entry& entry, Raster& raster, const SDL_Rect& visible);
    void Evict();

    bool ChooseShown();
    bool ChoosePlaceholder(float unit);
    void Store(Work work);

    Canvas& _canvas;
    std::unordered_map<const Drawable*, Entry> _entries;
    std::vector<std::pair<const Drawable*, Raster*>> _urgent; // to be rasterized within this frame
    std::optional<Work> _work;                                // in progress
    std::optional<std::vector<std::string>> _sprites;         // not prepared yet; nullopt: not listed yet
    long _frame = 0;
};

} // namespace engine
