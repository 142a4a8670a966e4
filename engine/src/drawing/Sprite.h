#pragma once

#include "drawing/Motif.h"
#include "engine/host/Picture.h"
#include <memory>

namespace engine
{

// A picture of the assets, an SVG text, or one that was taken while the game runs.
class Sprite : public Motif
{
public:
    // None when it is missing or broken, which is logged once.
    static std::shared_ptr<const Sprite> At(const std::string& path);

    static void Forget(const std::string& path);

    Sprite(const std::string& path, std::string svg); // throws when that is none
    Sprite(const std::string& path, Picture picture);

    Vec2 Size() const { return _size; } // in its own units
    Brush BrushFor(Vec2 pixels) const override;

private:
    std::string _path, _svg;
    Picture _picture; // when there is no SVG
    Vec2 _size;
};

} // namespace engine
