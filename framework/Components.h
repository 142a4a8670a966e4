#pragma once

namespace game
{

void RegisterFramework(); // registers the framework's components, so that templates can use them
}
