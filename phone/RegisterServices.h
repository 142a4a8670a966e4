#pragma once

namespace phone
{

// Registers the desktop's implementations of the SDK's platform interfaces. Call it before each start of the
// game, as Scene::End removes them.
void RegisterServices();

} // namespace phone
