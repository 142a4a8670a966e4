#pragma once

namespace sdk
{

// Registers the UI kit's components and theme colors, so that templates can use them. Its own templates are
// in assets/Resources and assets/Assets/Kivo, and also use components of game::RegisterFramework. Without the
// component App, the scene needs a layer "NotifyLayer", see Scene::SetLayers.
void RegisterUIKit();

} // namespace sdk
