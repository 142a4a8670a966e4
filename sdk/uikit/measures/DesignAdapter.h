#pragma once

#include "sdk/uikit/Names.h"

namespace sdk
{

enum class AspectMethod { Origin, AspectWidth, AspectHeight }; // unchanged, or with one side of the screen

// Lets a node grow with the canvas: its own size, and the gaps and the padding of its layout.
//     "DesignAdapter": {"heightAspectMethod": "AspectHeight"}
class DesignAdapter : public Component
{
public:
    DesignAdapter();

    Signal<> OnLayoutUpdated;

    void UpdateLayout();    // comes by itself when the screen changes
    void ResetToOriginal(); // as the template has it, until then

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
