#pragma once

#include "drawing/Painter.h"
#include "drawing/PixelCanvas.h"

namespace engine
{

// A window of the usual size on a machine without a graphics card.
class SoftwareWindow
{
public:
    SoftwareWindow() { _canvas.Use(_picture.Row(0), Width, Height, Width * int(sizeof(uint32_t))); }

    void Draw() { _painter.Draw({0, 0, Width, Height}); }
    void DrawForTheFirstTime() { Painter(_canvas).Draw({0, 0, Width, Height}); } // whatever was drawn before

private:
    static constexpr int Width = 486, Height = 1053;

    Bitmap _picture{Width, Height};
    PixelCanvas _canvas;
    Painter _painter{_canvas};
};

} // namespace engine
