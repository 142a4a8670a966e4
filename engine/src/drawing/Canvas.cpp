#include "drawing/Canvas.h"

#include <algorithm>

namespace engine
{

SDL_Rect Drawing::Whole() const
{
    SDL_FRect box = Spot{{}, right, down}.Box();
    Vec2 size = WholePixels({box.w, box.h});
    return {0, 0, std::max(1, int(size.x)), std::max(1, int(size.y))};
}

bool Stamp::IsWhole() const
{
    const SDL_Rect& part = drawing->part;
    return piece.x <= part.x && piece.y <= part.y && piece.x + piece.w >= part.x + part.w &&
           piece.y + piece.h >= part.y + part.h;
}

} // namespace engine
