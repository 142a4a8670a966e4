#pragma once

#include "drawing/Compositor.h"
#include "tree/DrawList.h"

namespace engine
{

// Draws the scene on a canvas. Nodes that keep their size are rasterized for exactly that and aligned to
// whole pixels, unless they move very slowly. Nodes that grow or rotate are scaled from cached rasters.
class Painter
{
public:
    enum class Mode { Live, Screenshot }; // Screenshot: always at full sharpness

    explicit Painter(Canvas& canvas, Mode mode = Mode::Live) : _compositor(canvas), _mode(mode) {}

    // Draws the phone's screen into the area `screen` of the canvas, and fills the rest with `around`.
    // Returns the areas that differ from the last frame.
    std::vector<SDL_Rect> Draw(const SDL_Rect& screen, Color around = {0, 0, 0});

    // Rasterizes a little of what later frames will need. Returns false if nothing is left to do.
    bool PrerenderStep() { return _compositor.PrerenderStep(Length(_toScreen.x)); }
    void RedrawAll() { _compositor.RedrawAll(); } // call it when the canvas has lost its content

private:
    // Where a node was on the screen in a frame.
    struct Pose
    {
        Quad quad;
        int steadyFrames = 0; // since its size or rotation has changed
        bool movesSlowly = false;
    };

    Pose PoseOf(const DrawItem& item);
    DrawStyle StyleOf(const DrawItem& item);
    void PaintSprite(const DrawItem& item, DrawStyle style);
    void PaintText(const DrawItem& item, DrawStyle style);
    void PaintParticles(const DrawItem& item, DrawStyle style);

    Compositor _compositor;
    Mode _mode;
    Transform _toScreen;          // from world points to pixels
    std::vector<SDL_Rect> _clips; // DrawList::clips in pixels; the last is the whole screen
    std::unordered_map<const Node*, Pose> _poses, _posesBefore;
};

} // namespace engine
