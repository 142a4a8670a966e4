#pragma once

#include "engine/host/Picture.h"
#include "sdk/uikit/Names.h"

// Pictures of the game, drawn anew for a screen of any size. They lie in "Screenshots" in the data folder,
// as Screenshot_1080x2340_20250101_093000.jpg.
namespace sdk::EditorScreenshotCapture
{

std::string GetScreenshotFolderPath();

// Into that folder, with the time between the two. Gives its path, and throws when it can't be written.
std::string Save(const engine::Picture& picture, const std::string& name, const std::string& ending);

// Gives its path; empty when there is none, and the log says why. The player sees the game in that size for
// a moment; `hidden` are not on the picture.
Later<std::string> TakeScreenshotWithResolution(int width, int height, std::vector<Ref<Node>> hidden = {});
Later<std::string> TakeGameViewScreenshot(std::vector<Ref<Node>> hidden = {}); // as the screen is

void OpenScreenshotFolder();

} // namespace sdk::EditorScreenshotCapture
