/*
 * Allocates rectangles on shelves and takes them back. Allocate prefers a shelf of the same
 * rounded height, then opens a new one below the last, and only when there is no height left
 * wastes some on a taller shelf. Free merges gaps and drops empty shelves at the bottom, so that
 * their room can be divided anew.
 */
#include "drawing/AtlasPacker.h"

#include <algorithm>

namespace engine
{

static constexpr int Step = 8; // pixels; shelf heights are multiples of this

std::optional<AtlasPacker::Place> AtlasPacker::AllocateIn(Shelf& shelf, int width)
{
    for (Gap& gap : shelf.gaps)
        if (gap.width >= width)
        {
            Place place{gap.x, shelf.y, width};
            gap.x += width;
            gap.width -= width;
            // Invalidates `gap`, so `place` has to be filled in before.
            std::erase_if(shelf.gaps, [](const Gap& each) { return each.width == 0; });
            return place;
        }
    return {};
}

std::optional<AtlasPacker::Place> AtlasPacker::Allocate(int width, int height)
{
    if (width > _width)
        return {};
    // Rounds up: 13 becomes 16, and 16 stays 16. Similar heights can thus share a shelf.
    int wanted = (height + Step - 1) / Step * Step;
    for (Shelf& shelf : _shelves)
        if (shelf.height == wanted)
            if (auto place = AllocateIn(shelf, width))
                return place;
    int top = _shelves.empty() ? 0 : _shelves.back().y + _shelves.back().height;
    if (top + wanted <= _height)
        return AllocateIn(_shelves.emplace_back(Shelf{top, wanted, {{0, _width}}}), width);
    for (Shelf& shelf : _shelves)
        if (shelf.height > wanted)
            if (auto place = AllocateIn(shelf, width))
                return place;
    return {};
}

void AtlasPacker::Free(const Place& place)
{
    // `y` identifies the shelf. `place` must come from Allocate and be given back once, as the
    // shelf is taken to exist.
    auto shelf =
        std::find_if(_shelves.begin(), _shelves.end(), [&](Shelf& each) { return each.y == place.y; });
    auto& gaps = shelf->gaps;
    auto next = std::find_if(gaps.begin(), gaps.end(), [&](Gap& gap) { return gap.x > place.x; });
    auto gap = gaps.insert(next, {place.x, place.width});
    // The right neighbor comes first, since erasing it keeps `gap` valid, while the merge to the
    // left erases `gap` itself. Freeing 10 to 20 between gaps 0 to 10 and 20 to 30 leaves one gap
    // from 0 to 30.
    if (gap + 1 != gaps.end() && gap->x + gap->width == (gap + 1)->x)
    {
        gap->width += (gap + 1)->width;
        gaps.erase(gap + 1);
    }
    if (gap != gaps.begin() && (gap - 1)->x + (gap - 1)->width == gap->x)
    {
        (gap - 1)->width += gap->width;
        gaps.erase(gap);
    }
    // As gaps are merged, an empty shelf has one gap of full width. An empty shelf with others
    // below it stays, because new shelves start only after the last.
    while (!_shelves.empty() && !_shelves.back().gaps.empty() && _shelves.back().gaps[0].width == _width)
        _shelves.pop_back();
}

} // namespace engine
