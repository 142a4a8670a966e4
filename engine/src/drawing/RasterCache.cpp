#include "drawing/RasterCache.h"

#include "assets/Lookup.h"
#include "drawing/Sprite.h"
#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

namespace engine
{

static constexpr int Large = 512 * 512;            // pixels; larger drawings: only the visible part
static constexpr int Helpers = 4;                  // maximum number of threads that rasterize
static constexpr int Small = 256 * 256;            // pixels per thread, and per call of PrerenderStep
static constexpr long LongUnused = 600;            // frames until an unused drawing is evicted
static constexpr long MostPixels = 8'000'000;      // 32 MB: cache limit for unused drawings
static constexpr float Coarse = 1.5f, Fine = 2.5f; // how far a drawing may be scaled up and down

static bool Holds(const SDL_Rect& outer, const SDL_Rect& inner)
{
    SDL_Rect both;
    SDL_UnionRect(&outer, &inner, &both);
    return SDL_RectEquals(&both, &outer);
}

RasterCache::Sheet& RasterCache::SheetOf(const std::shared_ptr<const Drawable>& motif)
{
    Sheet& sheet = _sheets[motif.get()];
    sheet.motif = motif;
    return sheet;
}

// Neither rotated nor mirrored, so that it can be scaled to any other size.
static bool CanStretch(const Drawing& drawing)
{
    return drawing.right.x > 0 && drawing.right.y == 0 && drawing.down.x == 0 && drawing.down.y > 0;
}

static bool CanStandIn(const Drawing& drawing)
{
    SDL_Rect whole = drawing.Whole();
    return drawing.print && SDL_RectEquals(&drawing.part, &whole) && CanStretch(drawing);
}

// Returns the drawing, or until it is rasterized another size of the same motif as a placeholder.
const Drawing& RasterCache::Use(Sheet& sheet, Drawing& drawing, const SDL_Rect& visible)
{
    drawing.lastFrame = _frame;
    SDL_Rect whole = drawing.Whole(), wanted;
    if (!SDL_IntersectRect(&whole, &visible, &wanted) || (drawing.print && Holds(drawing.part, wanted)))
        return drawing;
    drawing.part = !drawing.print && whole.w * whole.h > Large ? wanted : whole;
    if (!drawing.print)
    {
        auto other = std::ranges::find_if(sheet.sizes, CanStandIn);
        if (other != sheet.sizes.end())
            return other->lastFrame = _frame, *other;
        if (sheet.small)
            return *sheet.small;
    }
    std::pair entry{sheet.motif.get(), &drawing};
    if (std::find(_urgent.begin(), _urgent.end(), entry) == _urgent.end())
        _urgent.push_back(entry);
    return drawing;
}

const Drawing& RasterCache::Exact(const std::shared_ptr<const Drawable>& motif, const Spot& spot,
                                  const SDL_Rect& visible)
{
    Sheet& sheet = SheetOf(motif);
    for (Drawing& drawing : sheet.sizes)
        if (Near(drawing.right, spot.right) && Near(drawing.down, spot.down))
            return Use(sheet, drawing, visible);
    return Use(sheet, sheet.sizes.emplace_back(Drawing{spot.right, spot.down}), visible);
}

const Drawing& RasterCache::Rough(const std::shared_ptr<const Drawable>& motif, Vec2 size, Vec2 usual)
{
    Sheet& sheet = SheetOf(motif);
    auto suits = [](float has, float wants, float usually) {
        return has * Coarse >= wants && has <= std::max(wants * Fine, usually * 1.01f);
    };
    for (Drawing& drawing : sheet.sizes)
        if (CanStretch(drawing) && suits(drawing.right.x, size.x, usual.x) &&
            suits(drawing.down.y, size.y, usual.y))
            return Use(sheet, drawing, drawing.Whole());
    bool tooCoarse = size.x > usual.x * Coarse || size.y > usual.y * Coarse;
    Vec2 chosen = tooCoarse ? size : usual;
    Drawing& drawing = sheet.sizes.emplace_back(Drawing{{chosen.x, 0}, {0, chosen.y}});
    return Use(sheet, drawing, drawing.Whole());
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
    for (size_t i = 1; i < std::min<size_t>({works.size() / 2, Helpers, std::thread::hardware_concurrency()});
         ++i)
        helpers.emplace_back(help);
    help();
}

// Returns a brush that draws the motif into a bitmap of `drawing.part`.
static Brush BrushFor(const Drawable& motif, const Drawing& drawing)
{
    SDL_FRect box = Spot{{}, drawing.right, drawing.down}.Box();
    Vec2 right = drawing.right / Length(drawing.right), down = drawing.down / Length(drawing.down);
    cairo_matrix_t turn{right.x, right.y, down.x, down.y, -box.x - drawing.part.x, -box.y - drawing.part.y};
    return [turn, brush = motif.BrushFor(drawing.Size())](cairo_t* context) {
        cairo_transform(context, &turn);
        brush(context);
    };
}

void RasterCache::Finish()
{
    std::vector<Bitmap> bitmaps;
    std::vector<std::function<void()>> works;
    bitmaps.reserve(_urgent.size());
    for (auto [motif, drawing] : _urgent)
    {
        Bitmap& bitmap = bitmaps.emplace_back(drawing->part.w, drawing->part.h);
        Brush brush = BrushFor(*motif, *drawing);
        int bands = std::clamp(bitmap.width * bitmap.height / Small, 1, Helpers);
        int rows = (bitmap.height + bands - 1) / bands;
        for (int from = 0; from < bitmap.height; from += rows)
            works.push_back([&bitmap, brush, from, to = std::min(from + rows, bitmap.height)] {
                bitmap.Paint(brush, from, to);
            });
    }
    InParallel(works);
    for (size_t i = 0; i < bitmaps.size(); ++i)
        _urgent[i].second->print = _canvas.Keep(std::move(bitmaps[i]));
    _urgent.clear();
    Forget();
    ++_frame;
}

void RasterCache::Forget()
{
    long pixels = 0;
    for (auto& [motif, sheet] : _sheets)
        for (const Drawing& drawing : sheet.sizes)
            if (drawing.lastFrame < _frame)
                pixels += drawing.part.w * drawing.part.h;
    long maxUnusedFrames = pixels > MostPixels ? 1 : LongUnused;
    for (auto& [motif, sheet] : _sheets)
        std::erase_if(sheet.sizes,
                      [&](const Drawing& each) { return _frame - each.lastFrame >= maxUnusedFrames; });
    std::erase_if(_sheets, [](const auto& each) { return each.second.sizes.empty() && !each.second.small; });
}

// ---------------------------------------------------------------- rasterizing ahead

// Chooses a drawing for which the last frame has shown a placeholder.
bool RasterCache::ChooseShown()
{
    for (auto& [motif, sheet] : _sheets)
        for (const Drawing& drawing : sheet.sizes)
            if (!drawing.print && drawing.lastFrame == _frame - 1 && !SDL_RectEmpty(&drawing.part))
            {
                _work = Work{sheet.motif, {drawing.right, drawing.down, drawing.part}};
                return true;
            }
    return false;
}

bool RasterCache::ChooseSmall(float unit)
{
    constexpr float Part = 0.5f; // scale of the placeholder
    if (!_sprites)
        _sprites = AllSprites();
    if (_sprites->empty())
        return false;
    std::shared_ptr<const Sprite> sprite = Sprite::At(_sprites->back());
    _sprites->pop_back();
    if (!sprite)
        return ChooseSmall(unit);
    Vec2 size = WholePixels(sprite->Size() * unit * Part);
    SDL_Rect all{0, 0, int(size.x), int(size.y)};
    _work = Work{sprite, {{size.x, 0}, {0, size.y}, all}, true};
    return true;
}

void RasterCache::Keep(Work work)
{
    Drawing& done = work.drawing;
    done.print = _canvas.Keep(std::move(work.bitmap));
    Sheet& sheet = SheetOf(work.motif);
    if (work.isSmall)
        sheet.small = std::move(done);
    else
        for (Drawing& drawing : sheet.sizes) // unless it was evicted meanwhile
            if (!drawing.print && drawing.right == done.right && drawing.down == done.down)
                drawing.part = done.part, drawing.print = std::move(done.print);
}

bool RasterCache::PrerenderStep(float unit)
{
    if (!_work && !ChooseShown() && !ChooseSmall(unit))
        return false;
    Bitmap& bitmap = _work->bitmap;
    int end = std::min(bitmap.height, _work->rows + std::max(1, Small / bitmap.width));
    bitmap.Paint(BrushFor(*_work->motif, _work->drawing), _work->rows, end);
    _work->rows = end;
    if (end == bitmap.height)
        Keep(std::move(*std::exchange(_work, {})));
    return true;
}

} // namespace engine
