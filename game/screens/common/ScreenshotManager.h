#pragma once

#include "engine/host/Picture.h"
#include "engine/tasks/Future.h"
#include "framework/core/UsingEngine.h"

// Takes, scales and saves screenshots. A `downSample` of 2 halves width and height. Only
// UIScreenshotBackground uses this so far.
namespace game::ScreenshotManager
{

Picture CaptureCameraView(int downSample = 1, int width = 0, int height = 0); // 0: screen size

// Captured at the end of the frame, when everything is drawn.
Future<Picture> CaptureScreenshot(int downSample = 1);
Future<std::string> CaptureAndSaveScreenshot(std::string fileName); // completes with the file's path

// Saves the image in the folder Screenshots of the data folder, with the time in its name. Returns its path.
std::string SaveTextureToPNG(const Picture& texture, const std::string& fileName);

Picture ScaleTexture(const Picture& source, int targetWidth, int targetHeight);

} // namespace game::ScreenshotManager
