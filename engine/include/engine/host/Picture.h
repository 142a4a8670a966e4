#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine
{

// An image (bitmap) in memory. Assets::AddSprite makes it a sprite that nodes can show.
struct Picture
{
    int width = 0, height = 0;
    std::vector<uint32_t> pixels; // 0xRRGGBB, row by row from the upper left; the highest byte is unused
};

// Takes a screenshot: renders the scene as it is now, at that size. Works without a window.
Picture TakeScreenshot(int width, int height);

// Saves an image as PNG, or as JPEG if the file name ends with ".jpg". `jpegQuality` is from 0 to 100. Throws
// if the file can't be written.
void SaveImage(const std::string& file, const Picture& picture, int jpegQuality = 90);
void SaveImage(const std::string& file, float scale = 1); // takes and saves a screenshot

} // namespace engine
