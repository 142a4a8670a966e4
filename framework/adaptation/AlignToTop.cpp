/*
 * Shifts the node vertically at the start and on each frame, so that it returns to its place after
 * anything moves it.
 */
#include "framework/adaptation/AlignToTop.h"

#include "engine/host/Device.h"

namespace game
{

void AlignToTop::Align()
{
    Vec2 canvas = ThisDevice().CanvasSize();
    // World y is 0 at the screen's centre: on a 1080x1920 canvas, a distance of 100 gives 960 -
    // 100 = 860.
    float edge = canvas.y / 2 - _distanceFromTop * canvas.x / 1080;
    Vec2 at = node.WorldPosition();
    // Adds only the gap between the wanted and the present top edge, so the pivot doesn't matter.
    at.y += edge - node.ToWorld(node.Area().max).y;
    node.SetWorldPosition(at);
}

} // namespace game
