#pragma once

#include "drawing/Drawable.h"
#include "engine/host/Picture.h"
#include <memory>

namespace engine
{

// An image for nodes: an SVG or PNG asset, or a picture that was taken while the game runs. RasterCache keeps
// its bitmaps, one for each size on the screen.
class Sprite : public Drawable
{
public:
    // Returns a sprite from the cache or loads it; nullptr if it is missing or broken, which is logged once.
    static std::shared_ptr<const Sprite> At(const std::string& path);

    static void Forget(const std::string& path);
    static void ForgetLocations(); // the asset folders have changed: paths may lead to other files

    // These throw if the SVG or image is invalid.
    Sprite(const std::string& path, std::string svg);
    explicit Sprite(Surface image);
    explicit Sprite(Picture picture);

    Vec2 Size() const { return _size; } // intrinsic size in pixels
    Brush BrushFor(Vec2 pixels) const override;

private:
    std::string _path, _svg;
    Picture _picture; // the pixels of _image, if AddSprite made it
    Surface _image;   // if _svg is empty
    Vec2 _size;
};

} // namespace engine
