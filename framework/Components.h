#pragma once

namespace game
{

void RegisterFramework(); // lets templates name the framework's components
}
