#pragma once

#include "drawing/Drawings.h"
#include "tree/Sight.h"

namespace engine
{

// A stretch along the side of a place, as parts of it, and what it shows of the drawing, in its pixels.
struct Stretch
{
    float from = 0, to = 1, drawnFrom = 0, drawnTo = 0;
};

// Draws the scene on a canvas. What keeps its size is sharp, and lies on whole pixels unless it creeps; what
// grows or turns is stretched from what was drawn before.
class Painter
{
public:
    enum class Picture { Moving, Single }; // a single one is as sharp as can be, whatever moves in it

    explicit Painter(Canvas& canvas, Picture kind = Picture::Moving);

    // The phone's picture into that part of the canvas.
    void Draw(const SDL_Rect& screen);

private:
    // How a node lay on the screen in a frame.
    struct Pose
    {
        Spot spot;
        int steadyFrames = 0; // for which it has kept its sides
        bool creeps = false;  // less than a pixel in a frame: it would jerk from pixel to pixel
    };

    // Where and how something of a node is to be shown.
    struct Place
    {
        Spot spot;
        Vec2 usual;      // its size when nothing is scaled
        float scale = 1; // pixels for a unit
        bool steady = true, creeps = false;
        SDL_Rect clip{};
        Color color;
        Vec2 fill{1, 1};
    };

    Pose PoseOf(const Sight& sight);
    Place PlaceOf(const Sight& sight, Rect area, Color color);
    void PaintSprite(const Sight& sight);
    void PaintText(const Sight& sight);
    void PaintFlakes(const Sight& sight);
    void PaintWhole(const std::shared_ptr<const Motif>& motif, Place place);
    void PaintSliced(const std::shared_ptr<const Motif>& motif, Vec2 size, Edges slices, const Place& place);
    void Add(const Place& place, const Drawing* drawing, const std::vector<Stretch>& across,
             const std::vector<Stretch>& down);

    Canvas& _canvas;
    Picture _kind;
    Drawings _drawings;
    std::vector<Stamp> _stamps;
    std::unordered_map<const Node*, Pose> _poses, _posesBefore;
    std::vector<SDL_Rect> _clips; // those of the sights, on the screen; the last is all of it
    Transform _toScreen;          // from world points
};

} // namespace engine
