#pragma once

#include <optional>
#include <vector>

namespace engine
{

// Where small rectangles lie in a large one: side by side on shelves, each as high as its first.
class Shelves
{
public:
    struct Place
    {
        int x = 0, y = 0, width = 0;
    };

    Shelves(int width, int height) : _width(width), _height(height) {}

    std::optional<Place> Take(int width, int height); // none when it doesn't fit any more
    void GiveBack(const Place& place);

private:
    struct Gap
    {
        int x, width;
    };
    struct Shelf
    {
        int y, height;
        std::vector<Gap> gaps; // from left to right, never touching
    };

    std::optional<Place> TakeFrom(Shelf& shelf, int width);

    int _width, _height;
    std::vector<Shelf> _shelves; // from the top, without room between them
};

} // namespace engine
