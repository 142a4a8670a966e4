#pragma once

#include <optional>
#include <vector>

namespace engine
{

// Packs the rectangles of a texture atlas: side by side on shelves, each as high as its first rectangle.
class AtlasPacker
{
public:
    struct Place
    {
        int x = 0, y = 0, width = 0;
    };

    AtlasPacker(int width, int height) : _width(width), _height(height) {}

    std::optional<Place> Allocate(int width, int height); // nullopt if there is no room
    void Free(const Place& place);

private:
    struct Gap
    {
        int x, width;
    };
    struct Shelf
    {
        int y, height;
        std::vector<Gap> gaps; // free room from left to right; adjacent gaps are merged
    };

    std::optional<Place> AllocateIn(Shelf& shelf, int width);

    int _width, _height;
    std::vector<Shelf> _shelves; // from top to bottom, without room between them
};

} // namespace engine
