#pragma once

#include "drawing/Compositor.h"
#include "tree/Sight.h"

namespace engine
{

// Draws the scene on a canvas. Nodes that keep their size are rasterized for exactly that and aligned to
// whole pixels, unless they move very slowly. Nodes that grow or rotate are scaled from cached drawings.
class Painter
{
public:
    enum class Picture { Moving, Single }; // Single: a screenshot, always at full sharpness

    explicit Painter(Canvas& canvas, Picture kind = Picture::Moving) : _collage(canvas), _kind(kind) {}

    // Draws the phone's screen into the area `screen` of the canvas, and fills the rest with `around`.
    // Returns the areas that differ from the last frame.
    std::vector<SDL_Rect> Draw(const SDL_Rect& screen, Color around = {0, 0, 0});

    // Rasterizes a little of what later frames will need. Returns false if nothing is left to do.
    bool PrerenderStep() { return _collage.PrerenderStep(Length(_toScreen.x)); }
    void Forget() { _collage.Forget(); } // the canvas has lost its content: redraw all

private:
    // Where a node was on the screen in a frame.
    struct Pose
    {
        Spot spot;
        int steadyFrames = 0; // since its size or rotation has changed
        bool creeps = false;
    };

    Pose PoseOf(const Sight& sight);
    Look LookOf(const Sight& sight);
    void PaintSprite(const Sight& sight, Look look);
    void PaintText(const Sight& sight, Look look);
    void PaintFlakes(const Sight& sight, Look look);

    Compositor _collage;
    Picture _kind;
    Transform _toScreen;          // from world points to pixels
    std::vector<SDL_Rect> _clips; // DrawList::clips in pixels; the last is the whole screen
    std::unordered_map<const Node*, Pose> _poses, _posesBefore;
};

} // namespace engine
