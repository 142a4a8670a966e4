/*
 * Takes pictures of the screen and processes them on the CPU. The asynchronous functions build on
 * each other: one waits for the end of the frame and captures, the next saves that picture and
 * passes on its path. Scaling is independent of them and works on packed pixels with eight bits
 * per channel.
 */
#include "game/screens/common/ScreenshotManager.h"

#include "engine/host/Device.h"
#include "framework/core/LogKit.h"
#include "sdk/uikit/EditorScreenshotCapture.h"
#include <algorithm>

namespace game
{

Picture ScreenshotManager::CaptureCameraView(int downSample, int width, int height)
{
    // A width of 0 on a screen 1080 wide gives 270 with a downSample of 4. A downSample below 1
    // counts as 1, and a side has at least one pixel.
    auto side = [&](int wanted, float screen) {
        return std::max(1, (wanted > 0 ? wanted : int(screen)) / std::max(1, downSample));
    };
    Vec2 screen = ThisDevice().pixels;
    return TakeScreenshot(side(width, screen.x), side(height, screen.y));
}

Future<Picture> ScreenshotManager::CaptureScreenshot(int downSample)
{
    co_await FrameEnd();
    co_return CaptureCameraView(downSample);
}

Future<std::string> ScreenshotManager::CaptureAndSaveScreenshot(std::string fileName)
{
    co_return SaveTextureToPNG(co_await CaptureScreenshot(), fileName);
}

std::string ScreenshotManager::SaveTextureToPNG(const Picture& texture, const std::string& fileName)
{
    const std::string path = sdk::EditorScreenshotCapture::Save(texture, fileName + "_", ".png");
    LogKit::I("Screenshot saved to: " + path);
    return path;
}

// ---------------------------------------------------------------- scaling

// Bilinear interpolation.
static uint32_t PixelAt(const Picture& source, float x, float y)
{
    const int left = int(x), top = int(y);
    // In the last column and row the pixel is its own neighbour, so nothing is read beyond the
    // image.
    const int right = std::min(left + 1, source.width - 1), bottom = std::min(top + 1, source.height - 1);
    uint32_t pixel = 0;
    for (int shift : {0, 8, 16})
    {
        auto at = [&](int column, int row) {
            return float(source.pixels[size_t(row) * size_t(source.width) + size_t(column)] >> shift & 255);
        };
        float upper = Lerp(at(left, top), at(right, top), x - float(left));
        float lower = Lerp(at(left, bottom), at(right, bottom), x - float(left));
        // Adding 0.5 rounds to the nearest value: 127.6 becomes 128, not 127.
        pixel |= uint32_t(Lerp(upper, lower, y - float(top)) + 0.5f) << shift;
    }
    return pixel;
}

Picture ScreenshotManager::ScaleTexture(const Picture& source, int targetWidth, int targetHeight)
{
    Picture scaled{targetWidth, targetHeight, {}};
    // Source pixels per target pixel: from 200 to 100 columns it is 2, so column 99 reads column
    // 198.
    const float across = float(source.width) / float(targetWidth);
    const float down = float(source.height) / float(targetHeight);
    for (int y = 0; y < targetHeight; ++y)
        for (int x = 0; x < targetWidth; ++x)
            scaled.pixels.push_back(PixelAt(source, float(x) * across, float(y) * down));
    return scaled;
}

} // namespace game
