#pragma once

namespace sdk
{

void RegisterKit(); // registers the UI kit's components and theme colors, so that templates can use them
}
