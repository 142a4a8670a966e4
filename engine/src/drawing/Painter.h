#pragma once

#include "drawing/Collage.h"
#include "tree/Sight.h"

namespace engine
{

// Draws the scene on a canvas. What keeps its size is sharp, and lies on whole pixels unless it creeps; what
// grows or turns is stretched from what was drawn before.
class Painter
{
public:
    enum class Picture { Moving, Single }; // a single one is as sharp as can be, whatever moves in it

    explicit Painter(Canvas& canvas, Picture kind = Picture::Moving) : _collage(canvas), _kind(kind) {}

    // The phone's picture into that part of the canvas, with `around` beside it. Returns the areas that differ
    // from the last picture.
    std::vector<SDL_Rect> Draw(const SDL_Rect& screen, Color around = {0, 0, 0});

    // Draws a piece of what will be needed. False: all is there.
    bool DrawAhead() { return _collage.DrawAhead(Length(_toScreen.x)); }
    void Forget() { _collage.Forget(); } // the last picture: it is damaged

private:
    // How a node lay on the screen in a frame.
    struct Pose
    {
        Spot spot;
        int steadyFrames = 0; // for which it has kept its sides
        bool creeps = false;
    };

    Pose PoseOf(const Sight& sight);
    Look LookOf(const Sight& sight);
    void PaintSprite(const Sight& sight, Look look);
    void PaintText(const Sight& sight, Look look);
    void PaintFlakes(const Sight& sight, Look look);

    Collage _collage;
    Picture _kind;
    Transform _toScreen;          // from world points
    std::vector<SDL_Rect> _clips; // those of the sights, on the screen; the last is all of it
    std::unordered_map<const Node*, Pose> _poses, _posesBefore;
};

} // namespace engine
