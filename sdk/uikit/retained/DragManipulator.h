#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

// The place nearest to `rect` where the player can still reach it: it may hang over the edges of `bounds`,
// but `minVisible` of it stays inside, `padding` away from them. `SafeAreaClamp` is this.
Rect ClampRect(Rect bounds, Rect rect, Vec2 minVisible, float padding = 12);

// The player can push its node about the screen, as far as it stays in reach. Its settings are "minVisible"
// and "padding".
class DragManipulator : public Component
{
public:
    DragManipulator();

    Signal<> dragStarted;
    Signal<> dragEnded;
    Signal<> tapped; // released less than 5 units from where it was pressed; the node has not moved then

private:
    void Drag(engine::Pointer pointer);

    const Vec2 _minVisible = Setting("minVisible", Vec2{60, 60});
    const float _padding = Setting("padding", 12.f);
    Vec2 _start; // where the node was, in the world
    bool _hasMoved = false;
};

} // namespace sdk
