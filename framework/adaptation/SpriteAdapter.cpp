/*
 * Rescales the sprites listed in the settings relative to the canvas. They are adapted once at
 * creation; with UpdateOnViewportChanged, device and node resizes repeat it.
 */
#include "framework/adaptation/SpriteAdapter.h"

#include "engine/host/Device.h"

namespace game
{

SpriteAdapter::SpriteAdapter()
{
    AdaptAll();
    if (_tickType == EUpdateType::UpdateOnViewportChanged)
        ThisDevice().resized.Connect(this, &SpriteAdapter::AdaptAll);
}

void SpriteAdapter::OnResize()
{
    if (_tickType == EUpdateType::UpdateOnViewportChanged)
        AdaptAll(); // UIKit::ReserveBottom has scaled the screens
}

void SpriteAdapter::AdaptAll()
{
    for (const SpriteInfo& member : _members)
        AdaptSpriteRender(*Child(member.Value), member.Model);
}

void SpriteAdapter::AdaptSpriteRender(Node& picture, EFillModel model)
{
    const Vec2 screen = ThisDevice().CanvasSize(), size = picture.WorldArea().Size();
    const bool isWider = screen.x * size.y >= size.x * screen.y; // compares aspect ratios

    // On a 1080x1920 screen, a 1000x1000 sprite is relatively wider than the screen. ShowAll then
    // becomes WithWidth, factor 1.08, and Full becomes WithHeight, factor 1.92.
    if (model == EFillModel::ShowAll)
        model = isWider ? EFillModel::WithHeight : EFillModel::WithWidth;
    if (model == EFillModel::Full)
        model = isWider ? EFillModel::WithWidth : EFillModel::WithHeight;
    float factor = model == EFillModel::WithHeight ? screen.y / size.y : screen.x / size.x;
    // The measured size includes the current scale, so the factor is multiplied in. A second call
    // on the same screen gives a factor of 1, also for Show90Percent.
    picture.scale *= model == EFillModel::Show90Percent ? factor / 0.9f : factor;
}

} // namespace game
