#pragma once

#include "CpuTime.h"
#include "drawing/Painter.h"
#include "drawing/SoftwareCanvas.h"
#include "engine/tree/Scene.h"
#include <algorithm>

namespace engine
{

// Stands in for a window on a machine without a graphics card: renders into a bitmap and measures the
// frames.
class SoftwareWindow
{
public:
    static constexpr SDL_Point DesktopSize{486, 1053}, PhoneSize{1080, 2340};

    double slowest = 0; // milliseconds
    int slow = 0;       // number of frames over 16 ms

    explicit SoftwareWindow(SDL_Point size = DesktopSize) : _picture(size.x, size.y)
    {
        _canvas.SetBuffer(_picture.Row(0), size.x, size.y, size.x * int(sizeof(uint32_t)));
    }

    void DrawAll()
    {
        _painter.RedrawAll();
        _painter.Draw(All());
    }
    void DrawForTheFirstTime() { Painter(_canvas).Draw(All()); } // with empty caches

    // Runs and draws frames as the main loop does.
    void Frames(int count)
    {
        constexpr double Enough = 5; // ms per frame within which to draw ahead
        for (int i = 0; i < count; ++i)
        {
            double start = CpuMilliseconds();
            Scene::Frame(1 / 60.0f);
            _painter.Draw(All());
            while (_painter.PrerenderStep() && CpuMilliseconds() < start + Enough)
            {
            }
            double took = CpuMilliseconds() - start;
            slowest = std::max(slowest, took);
            slow += took > 16;
        }
    }

    // Scrolls the list in the middle up and down. Returns the slowest frame.
    double Scroll()
    {
        slowest = 0;
        for (int sweep = 0; sweep < 10; ++sweep)
        {
            const float way = sweep < 8 ? 80 : -80;
            Scene::Press({0, -5 * way});
            for (int step = 1; step <= 10; ++step)
            {
                Scene::Drag({0, way * float(step - 5)});
                Frames(1);
            }
            Scene::Release({0, 5 * way});
            Frames(20);
        }
        return slowest;
    }

private:
    SDL_Rect All() const { return {0, 0, _picture.width, _picture.height}; }

    Bitmap _picture;
    SoftwareCanvas _canvas;
    Painter _painter{_canvas};
};

} // namespace engine
