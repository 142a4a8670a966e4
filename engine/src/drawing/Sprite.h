#pragma once

#include "drawing/Motif.h"
#include <memory>
#include <string>

namespace engine
{

// A picture of the assets, an SVG text.
class Sprite : public Motif
{
public:
    // None when it is missing or broken, which is logged once.
    static std::shared_ptr<const Sprite> At(const std::string& path);

    Sprite(const std::string& path, std::string svg); // throws when that is none

    Vec2 Size() const { return _size; } // in its own units
    Brush BrushFor(Vec2 pixels) const override;

private:
    std::string _path, _svg;
    Vec2 _size;
};

} // namespace engine
