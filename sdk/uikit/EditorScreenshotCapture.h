#pragma once

#include "sdk/uikit/Names.h"

// Pictures of the game, drawn anew for a screen of any size. They lie in "Screenshots" in the data folder,
// as Screenshot_1080x2340_20250101_093000.jpg.
namespace sdk::EditorScreenshotCapture
{

std::string GetScreenshotFolderPath();

// Gives its path; empty when there is none, and the log says why. The player sees the game in that size for
// a moment; `hidden` are not on the picture.
Later<std::string> TakeScreenshotWithResolution(int width, int height, std::vector<Ref<Node>> hidden = {});
Later<std::string> TakeGameViewScreenshot(std::vector<Ref<Node>> hidden = {}); // as the screen is

void OpenScreenshotFolder();

} // namespace sdk::EditorScreenshotCapture
