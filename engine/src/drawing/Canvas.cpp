#include "drawing/Canvas.h"

#include <algorithm>
#include <cmath>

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

SDL_Rect Stamp::Box() const
{
    auto [left, right] = std::ranges::minmax(corners, {}, &Vec2::x);
    auto [top, bottom] = std::ranges::minmax(corners, {}, &Vec2::y);
    constexpr int Soft = 1; // pixels; antialiased edges reach beyond the corners
    int x = int(std::floor(left.x)) - Soft, y = int(std::floor(top.y)) - Soft;
    SDL_Rect box{x, y, int(std::ceil(right.x)) + Soft - x, int(std::ceil(bottom.y)) + Soft - y}, seen{};
    SDL_IntersectRect(&box, &clip, &seen);
    return seen;
}

} // namespace engine
