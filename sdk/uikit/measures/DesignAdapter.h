#pragma once

#include "sdk/uikit/UsingEngine.h"

namespace sdk
{

// Unscaled, or scaled with the width or the height of the canvas.
enum class AspectMethod { Origin, AspectWidth, AspectHeight };

// Scales the size of a node, and the spacing and padding of its layout, with the canvas. Leaves a width or
// height with the method Origin alone.
//     "DesignAdapter": {"heightAspectMethod": "AspectHeight"}
class DesignAdapter : public Component
{
public:
    DesignAdapter();

    Signal<> OnLayoutUpdated;

    void UpdateLayout();    // called automatically when the screen size changes
    void ResetToOriginal(); // restores the node's rectangle, but not its layout, until the next UpdateLayout

private:
    float Adapted(float length, AspectMethod method) const;

    const AspectMethod _width = Setting("widthAspectMethod", AspectMethod::Origin);
    const AspectMethod _height = Setting("heightAspectMethod", AspectMethod::Origin);
    const AspectMethod _layoutH = Setting("layoutHAspectMethod", AspectMethod::Origin);
    const AspectMethod _layoutV = Setting("layoutVAspectMethod", AspectMethod::Origin);
    const Vec2 _size = node.size, _position = node.position, _pivot = node.pivot;
    const engine::Anchor _anchor = node.anchor;
    const engine::Layout _layout = node.layout;
};

} // namespace sdk
