#pragma once

#include <string>

namespace engine
{

// Draws what the phone's screen shows now into a PNG file, without a window. Throws when it can't be written.
void SavePicture(const std::string& file, float scale = 1);

} // namespace engine
