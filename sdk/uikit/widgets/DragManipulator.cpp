#include "sdk/uikit/widgets/DragManipulator.h"

#include "engine/host/Device.h"
#include "engine/tree/Scene.h"
#include <algorithm>
#include <utility>

namespace sdk
{

static constexpr float DragThreshold = 5;

// Clamps one axis: returns the start nearest to `from` that keeps `visible` of the length within the bounds.
static float Clamp(float start, float end, float from, float length, float visible, float padding)
{
    visible = std::clamp(visible, 0.f, length);
    return std::max(start - (length - visible) + padding, std::min(from, end - visible - padding));
}

Rect ClampRect(Rect bounds, Rect rect, Vec2 minVisible, float padding)
{
    const Vec2 size = rect.Size();
    const Vec2 corner{Clamp(bounds.min.x, bounds.max.x, rect.min.x, size.x, minVisible.x, padding),
                      Clamp(bounds.min.y, bounds.max.y, rect.min.y, size.y, minVisible.y, padding)};
    return {corner, corner + size};
}

static Rect SafeArea()
{
    const engine::Device& device = engine::ThisDevice();
    const engine::Edges& insets = device.safeArea;
    return {device.ToWorld({insets.left, device.pixels.y - insets.bottom}),
            device.ToWorld({device.pixels.x - insets.right, insets.top})};
}

DragManipulator::DragManipulator() : bounds(SafeArea)
{
    engine::Scene::PointerPressed().Connect(this, [this] {
        if (!_hasMoved) // otherwise it is a second finger
            _start = node.WorldPosition();
    });
    node.pressed.Connect(this, [this] {
        _isPressed = true;
        dragStarted();
    });
    node.dragged.Connect(this, &DragManipulator::Drag);
    node.released.Connect(this, [this] {
        _isPressed = false;
        _hasMoved ? End() : tapped();
    });
}

void DragManipulator::End()
{
    if (std::exchange(_hasMoved, false))
        dragEnded();
}

void DragManipulator::OnFrame(float)
{
    if (!engine::Scene::IsPointerDown()) // `released` went to a button in the node
        End();
}

void DragManipulator::Drag(engine::Pointer pointer)
{
    const Vec2 delta = pointer.at - pointer.pressedAt;
    if (!_hasMoved && engine::Length(delta) < DragThreshold)
        return;
    if (!std::exchange(_hasMoved, true) && !_isPressed) // a button in the node has got `pressed`
        dragStarted();
    node.SetWorldPosition(_start + delta);
    const Rect area = node.WorldArea();
    const Vec2 corner = ClampRect(bounds(), area, minVisible, padding).min;
    node.SetWorldPosition(_start + delta + corner - area.min);
}

} // namespace sdk
