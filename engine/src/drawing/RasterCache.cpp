#include "drawing/RasterCache.h"

#include "assets/Lookup.h"
#include "drawing/Sprite.h"
#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

namespace engine
{

// Limits in pixels. Of a raster above Large, only the visible part exists at first, and above Huge forever.
// Animations enlarge a raster up to Enlarged, and scale it from there on.
static constexpr long Large = 512 * 512, Enlarged = 4'000'000, Huge = 16'000'000;
static constexpr int MaxSide = 8192; // pixels; GPUs may have no larger textures
static constexpr int MaxThreads = 4;
static constexpr int PixelsPerStep = 256 * 256;    // pixels per thread, and per call of PrerenderStep
static constexpr long MaxUnusedFrames = 600;       // frames until an unused raster is evicted
static constexpr long MaxUnusedPixels = 8'000'000; // 32 MB: cache limit for unused rasters
static constexpr float Coarse = 1.5f, Fine = 2.5f; // how far a raster may be scaled up and down

static bool Holds(const SDL_Rect& outer, const SDL_Rect& inner)
{
    SDL_Rect both;
    SDL_UnionRect(&outer, &inner, &both);
    return SDL_RectEquals(&both, &outer);
}

RasterCache::Entry& RasterCache::EntryOf(const std::shared_ptr<const Drawable>& drawable)
{
    Entry& entry = _entries[drawable.get()];
    entry.drawable = drawable;
    return entry;
}

static bool FitsIntoATexture(const SDL_Rect& area)
{
    return std::max(area.w, area.h) <= MaxSide;
}

// Neither rotated nor mirrored, so that it can be scaled to any other size.
static bool CanStretch(const Raster& raster)
{
    return raster.right.x > 0 && raster.right.y == 0 && raster.down.x == 0 && raster.down.y > 0 &&
           FitsIntoATexture(raster.Whole());
}

static bool CanStandIn(const Raster& raster)
{
    SDL_Rect whole = raster.Whole();
    return raster.image && SDL_RectEquals(&raster.part, &whole) && CanStretch(raster);
}

// Returns the part to rasterize: the whole if it isn't too large, otherwise what is visible. An existing
// raster that lacks some of that is scrolling, so its new part has a margin, to last for several frames.
static SDL_Rect ChoosePart(const Raster& raster, const SDL_Rect& seen)
{
    SDL_Rect whole = raster.Whole();
    if (FitsIntoATexture(whole) && long(whole.w) * whole.h <= (raster.image ? Huge : Large))
        return whole;
    if (!raster.image)
        return seen;
    SDL_Rect around{seen.x - seen.w / 2, seen.y - seen.h / 2, 2 * seen.w, 2 * seen.h}, part;
    SDL_IntersectRect(&whole, &around, &part);
    return part;
}

// Returns the raster, or another one of the same Drawable as a placeholder until it is ready.
const Raster& RasterCache::Use(Entry& entry, Raster& raster, const SDL_Rect& visible)
{
    if (std::exchange(raster.lastFrame, _frame) != _frame)
        raster.seen = {};
    SDL_Rect whole = raster.Whole(), seen;
    if (!SDL_IntersectRect(&whole, &visible, &seen))
        return raster;
    SDL_UnionRect(&raster.seen, &seen, &raster.seen);
    if (raster.image && Holds(raster.part, raster.seen))
        return raster;
    raster.part = ChoosePart(raster, raster.seen);
    if (!raster.image)
    {
        auto other = std::ranges::find_if(entry.rasters, CanStandIn);
        if (other != entry.rasters.end())
            return other->lastFrame = _frame, *other;
        if (entry.placeholder)
            return *entry.placeholder;
    }
    std::pair request{entry.drawable.get(), &raster};
    if (std::find(_urgent.begin(), _urgent.end(), request) == _urgent.end())
        _urgent.push_back(request);
    return raster;
}

// Two nodes may show the two ends of a long text. If one raster can't hold both, each gets its own.
static bool FitTogether(const SDL_Rect& seen, const SDL_Rect& visible)
{
    SDL_Rect both;
    SDL_UnionRect(&seen, &visible, &both);
    return FitsIntoATexture(both);
}

const Raster& RasterCache::Exact(const std::shared_ptr<const Drawable>& drawable, const Quad& quad,
                                 const SDL_Rect& visible)
{
    Entry& entry = EntryOf(drawable);
    for (Raster& raster : entry.rasters)
        if (Near(raster.right, quad.right) && Near(raster.down, quad.down) &&
            (raster.lastFrame != _frame || FitTogether(raster.seen, visible)))
            return Use(entry, raster, visible);
    return Use(entry, entry.rasters.emplace_back(Raster{quad.right, quad.down}), visible);
}

// Limits the size of a raster that is scaled anyway. Enlarged far beyond the screen, as at the start of an
// animation, it would take seconds and all memory.
static Vec2 Limited(Vec2 size, long maxPixels)
{
    float pixels = size.x * size.y, longest = std::max(size.x, size.y);
    return size * std::min({1.f, std::sqrt(float(maxPixels) / pixels), MaxSide / longest});
}

const Raster& RasterCache::Rough(const std::shared_ptr<const Drawable>& drawable, Vec2 size, Vec2 usual)
{
    Entry& entry = EntryOf(drawable);
    size = Limited(size, Enlarged);
    usual = Limited(usual, Huge);
    auto suits = [](float has, float wants, float usually) {
        return has * Coarse >= wants && has <= std::max(wants * Fine, usually * 1.01f);
    };
    for (Raster& raster : entry.rasters)
        if (CanStretch(raster) && suits(raster.right.x, size.x, usual.x) &&
            suits(raster.down.y, size.y, usual.y))
            return Use(entry, raster, raster.Whole());
    bool tooCoarse = size.x > usual.x * Coarse || size.y > usual.y * Coarse;
    Vec2 chosen = tooCoarse ? size : usual;
    Raster& raster = entry.rasters.emplace_back(Raster{{chosen.x, 0}, {0, chosen.y}});
    return Use(entry, raster, raster.Whole());
}

// ---------------------------------------------------------------- rasterizing within the frame

static void InParallel(const std::vector<std::function<void()>>& works)
{
    if (works.empty())
        return;
    std::atomic<size_t> next = 0;
    auto help = [&] {
        for (size_t i = next++; i < works.size(); i = next++)
            works[i]();
    };
    std::vector<std::jthread> helpers;
    for (size_t i = 1;
         i < std::min<size_t>({works.size() / 2, MaxThreads, std::thread::hardware_concurrency()}); ++i)
        helpers.emplace_back(help);
    help();
}

// Returns a brush that draws into a bitmap of `raster.part`.
static Brush BrushFor(const Drawable& drawable, const Raster& raster)
{
    SDL_FRect box = Quad{{}, raster.right, raster.down}.Box();
    Vec2 right = raster.right / Length(raster.right), down = raster.down / Length(raster.down);
    cairo_matrix_t turn{right.x, right.y, down.x, down.y, -box.x - raster.part.x, -box.y - raster.part.y};
    return [turn, brush = drawable.BrushFor(raster.Size())](cairo_t* context) {
        cairo_transform(context, &turn);
        brush(context);
    };
}

void RasterCache::Finish()
{
    std::vector<Bitmap> bitmaps;
    std::vector<std::function<void()>> works;
    bitmaps.reserve(_urgent.size());
    for (auto [drawable, raster] : _urgent)
    {
        Bitmap& bitmap = bitmaps.emplace_back(raster->part.w, raster->part.h);
        Brush brush = BrushFor(*drawable, *raster);
        int bands = std::clamp(bitmap.width * bitmap.height / PixelsPerStep, 1, MaxThreads);
        int rows = (bitmap.height + bands - 1) / bands;
        for (int from = 0; from < bitmap.height; from += rows)
            works.push_back([&bitmap, brush, from, to = std::min(from + rows, bitmap.height)] {
                bitmap.Paint(brush, from, to);
            });
    }
    InParallel(works);
    for (size_t i = 0; i < bitmaps.size(); ++i)
        _urgent[i].second->image = _canvas.CreateImage(std::move(bitmaps[i]));
    _urgent.clear();
    Evict();
    ++_frame;
}

void RasterCache::Evict()
{
    long pixels = 0;
    for (auto& [drawable, entry] : _entries)
        for (const Raster& raster : entry.rasters)
            if (raster.lastFrame < _frame)
                pixels += raster.part.w * raster.part.h;
    long maxUnusedFrames = pixels > MaxUnusedPixels ? 1 : MaxUnusedFrames;
    for (auto& [drawable, entry] : _entries)
        std::erase_if(entry.rasters,
                      [&](const Raster& each) { return _frame - each.lastFrame >= maxUnusedFrames; });
    std::erase_if(_entries,
                  [](const auto& each) { return each.second.rasters.empty() && !each.second.placeholder; });
}

// ---------------------------------------------------------------- rasterizing ahead

// Chooses a raster for which the last frame has shown a placeholder.
bool RasterCache::ChooseShown()
{
    for (auto& [drawable, entry] : _entries)
        for (const Raster& raster : entry.rasters)
            if (!raster.image && raster.lastFrame == _frame - 1 && !SDL_RectEmpty(&raster.part))
            {
                _work = Work{entry.drawable, {raster.right, raster.down, raster.part}};
                return true;
            }
    return false;
}

bool RasterCache::ChoosePlaceholder(float unit)
{
    constexpr float Part = 0.5f; // scale of the placeholder
    if (!_sprites)
        _sprites = AllSprites();
    if (_sprites->empty())
        return false;
    std::shared_ptr<const Sprite> sprite = Sprite::At(_sprites->back());
    _sprites->pop_back();
    if (!sprite)
        return ChoosePlaceholder(unit);
    Vec2 whole = WholePixels(sprite->Size() * unit * Part);
    Vec2 size{std::max(1.f, whole.x), std::max(1.f, whole.y)}; // in a tiny window, it may be 0
    SDL_Rect all{0, 0, int(size.x), int(size.y)};
    _work = Work{sprite, {{size.x, 0}, {0, size.y}, all}, true};
    return true;
}

void RasterCache::Store(Work work)
{
    Raster& done = work.raster;
    done.image = _canvas.CreateImage(std::move(work.bitmap));
    Entry& entry = EntryOf(work.drawable);
    if (work.isPlaceholder)
        entry.placeholder = std::move(done);
    else
        for (Raster& raster : entry.rasters) // unless it was evicted meanwhile
            if (!raster.image && raster.right == done.right && raster.down == done.down)
                raster.part = done.part, raster.image = std::move(done.image);
}

bool RasterCache::PrerenderStep(float unit)
{
    if (!_work && !ChooseShown() && !ChoosePlaceholder(unit))
        return false;
    Bitmap& bitmap = _work->bitmap;
    int end = std::min(bitmap.height, _work->rows + std::max(1, PixelsPerStep / bitmap.width));
    bitmap.Paint(BrushFor(*_work->drawable, _work->raster), _work->rows, end);
    _work->rows = end;
    if (end == bitmap.height)
        Store(std::move(*std::exchange(_work, {})));
    return true;
}

} // namespace engine
