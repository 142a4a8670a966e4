#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Moves `rect` as little as needed so that the player can still reach it: it may extend beyond `bounds`, but
// `minVisible` of it stays inside, `padding` away from the edges.
Rect ClampRect(Rect bounds, Rect rect, Vec2 minVisible, float padding = 12);

// Lets the player drag its node across the screen, as ClampRect allows. Settings: "minVisible", "padding".
class DragManipulator : public Component
{
public:
    DragManipulator();

    // Parameters of ClampRect. They can change at any time.
    std::function<Rect()> bounds; // in world coordinates; by default the safe area
    Vec2 minVisible = Setting("minVisible", Vec2{60, 60});
    float padding = Setting("padding", 12.f);

    // For a press on a button in the node, only the first two are raised, once the node moves.
    Signal<> dragStarted; // raised on press, also when it becomes a tap
    Signal<> dragEnded;
    Signal<> tapped; // raised on release, if the pointer has moved less than 5 units

private:
    void OnFrame(float) override;
    void Drag(engine::Pointer pointer);
    void End();

    Vec2 _start; // world position of the node at the press
    bool _isPressed = false, _hasMoved = false;
};

} // namespace sdk
