#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// A picture in memory. Assets::KeepPicture lets nodes show it.
struct Picture
{
    int width = 0, height = 0;
    std::vector<uint32_t> pixels; // 0xRRGGBB, row by row from the upper left; the highest byte means nothing
};

// What the phone's screen shows now, drawn in that size without a window.
Picture TakePicture(int width, int height);

// Into a PNG file, or a JPEG where the name ends with ".jpg". They throw when it can't be written.
void SavePicture(const std::string& file, const Picture& picture);
void SavePicture(const std::string& file, float scale = 1); // of the phone's screen

} // namespace engine
