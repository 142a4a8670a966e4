#pragma once

#include "engine/core/Later.h"
#include "engine/host/Picture.h"
#include "framework/core/Names.h"

// Pictures of the screen, and what can be done with them. A `downSample` of 2 makes them half as wide and half
// as high.
namespace game::ScreenshotManager
{

Picture CaptureCameraView(int downSample = 1, int width = 0, int height = 0); // 0: as large as the screen

// At the end of the frame: as the player will see it.
Later<Picture> CaptureScreenshot(int downSample = 1);
Later<std::string> CaptureAndSaveScreenshot(std::string fileName); // its path

// Into the folder Screenshots of the saved data, with the time in its name. Returns its path.
std::string SaveTextureToPNG(const Picture& texture, const std::string& fileName);

Picture ScaleTexture(const Picture& source, int targetWidth, int targetHeight);

} // namespace game::ScreenshotManager
