#pragma once

namespace sdk
{

void RegisterKit(); // lets templates name the kit's components, and the colours of its theme
}
