#pragma once

namespace sdk
{

void RegisterUIKit(); // registers the UI kit's components and theme colors, so that templates can use them
}
