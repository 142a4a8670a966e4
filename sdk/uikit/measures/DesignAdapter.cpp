/*
 * Scales a node's size, spacing and padding by the ratio of the canvas to the design size. Each
 * update starts from the values saved at construction, not from the current ones, so repeated
 * resizes don't add up.
 */
#include "sdk/uikit/measures/DesignAdapter.h"

#include "engine/host/Device.h"

namespace sdk
{

DesignAdapter::DesignAdapter()
{
    UpdateLayout();
    engine::ThisDevice().resized.Connect(this, &DesignAdapter::UpdateLayout);
}

float DesignAdapter::Adapted(float length, AspectMethod method) const
{
    const engine::Device& device = engine::ThisDevice();
    const Vec2 canvas = device.CanvasSize();
    switch (method)
    {
    case AspectMethod::AspectWidth:
        // With a design width of 1080 and a canvas width of 1200, a length of 90 becomes 100.
        return length * canvas.x / device.design.x;
    case AspectMethod::AspectHeight:
        return length * canvas.y / device.design.y;
    default:
        return length;
    }
}

void DesignAdapter::UpdateLayout()
{
    // The size of a node stretched over its parent on both axes is left alone, but its spacing and
    // padding are still scaled.
    const bool fillsParent = node.anchor.min == Vec2{0, 0} && node.anchor.max == Vec2{1, 1};
    if (!fillsParent && _width != AspectMethod::Origin)
        node.size.x = Adapted(_size.x, _width);
    if (!fillsParent && _height != AspectMethod::Origin)
        node.size.y = Adapted(_size.y, _height);
    const AspectMethod along = _layout.kind == engine::Layout::Column ? _layoutV : _layoutH;
    // Unlike the size, spacing and padding are written even with Origin, so changes made to them
    // by other code are undone here.
    node.layout.spacing = Adapted(_layout.spacing, along);
    node.layout.padding = {Adapted(_layout.padding.left, _layoutH), Adapted(_layout.padding.bottom, _layoutV),
                           Adapted(_layout.padding.right, _layoutH), Adapted(_layout.padding.top, _layoutV)};
    OnLayoutUpdated();
}

void DesignAdapter::ResetToOriginal()
{
    node.size = _size;
    node.position = _position;
    node.pivot = _pivot;
    node.anchor = _anchor;
}

} // namespace sdk
