#pragma once

#include "engine/host/Picture.h"
#include "sdk/uikit/UsingEngine.h"

// Screenshots of the game, rendered at any resolution. They are saved in "Screenshots" in the data folder,
// as Screenshot_1080x2340_20250101_093000.jpg, unless Options() say otherwise.
namespace sdk::EditorScreenshotCapture
{

struct CaptureOptions
{
    std::string screenshotFolderName = "Screenshots"; // in the data folder
    std::string fileNamePrefix = "Screenshot_";
    int jpgQuality = 90; // 0 to 100

    Signal<std::string> OnScreenshotTaken; // raised with the path of each screenshot
};

CaptureOptions& Options(); // they hold until the program ends

std::string GetScreenshotFolderPath();

// Saves a picture in that folder as `name`, timestamp, `ending`; adds a number if there is such a file.
// Returns its path; throws on failure.
std::string Save(const engine::Picture& picture, const std::string& name, const std::string& ending);

// Completes with the path, or with an empty string on failure, which is logged. The game is resized for a
// few frames, which the player sees. `hidden` are nodes to leave out of the screenshot.
Future<std::string> TakeScreenshotWithResolution(int width, int height, std::vector<Ref<Node>> hidden = {});
Future<std::string> TakeGameViewScreenshot(std::vector<Ref<Node>> hidden = {}); // at the size of the screen

void OpenScreenshotFolder();

} // namespace sdk::EditorScreenshotCapture
