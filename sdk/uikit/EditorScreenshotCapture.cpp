/*
 * Renders the running game into a JPEG file, at a requested size or at that of the screen. Both
 * screenshot functions end in Capture, which changes the device's pixel size, hides nodes, waits a
 * few frames and hands the rendered picture to Save. A Finally object puts size and nodes back on
 * every way out. Captures share one busy flag, so a later one waits until the earlier one has
 * restored the game.
 */
#include "sdk/uikit/EditorScreenshotCapture.h"

#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Finally.h"
#include "engine/tree/Service.h"
#include "sdk/core/log/Log.h"
#include <filesystem>

namespace sdk
{

using engine::ThisDevice;

EditorScreenshotCapture::CaptureOptions& EditorScreenshotCapture::Options()
{
    return engine::The<CaptureOptions>();
}

std::string EditorScreenshotCapture::GetScreenshotFolderPath()
{
    return ThisDevice().dataFolder + "/" + Options().screenshotFolderName;
}

std::string EditorScreenshotCapture::Save(const engine::Picture& picture, const std::string& name,
                                          const std::string& ending)
{
    // The timestamp has a resolution of one second, so two saves with the same name within a
    // second collide, which the loop below resolves.
    const std::string time =
        engine::Clock::FormatDate("%Y%m%d_%H%M%S", engine::Clock::Local(engine::Clock::UnixMs()));
    const std::string start = GetScreenshotFolderPath() + "/" + name + time;
    std::string path = start + ending;
    // Numbers start at 2 and go before the ending: if a_20250101_093000.jpg exists, the next file
    // is a_20250101_093000_2.jpg.
    for (int number = 2; std::filesystem::exists(path); ++number)
        path = engine::Format("{0}_{1}{2}", start, number, ending);
    std::filesystem::create_directories(GetScreenshotFolderPath());
    engine::SaveImage(path, picture, Options().jpgQuality);
    return path;
}

static void ShowAll(const std::vector<Ref<Node>>& nodes, bool isShown)
{
    for (const Ref<Node>& node : nodes)
        if (node)
            node->Show(isShown);
}

// `size` in pixels; nullopt: that of the screen. Captures run one after another, as each resizes the game.
static Future<std::string> Capture(std::optional<Vec2> size, std::vector<Ref<Node>> hidden)
{
    static bool isBusy = false;
    // Checked again after each frame, since another waiting capture may have taken the flag first.
    // Nothing is awaited between the end of the loop and setting the flag.
    while (isBusy)
        co_await engine::NextFrame();
    isBusy = true;
    // Nodes that are hidden already are dropped from the list, or the restore step would show them
    // afterwards.
    std::erase_if(hidden, [](const Ref<Node>& node) { return !node || !node->Shown(); });
    engine::Finally restore([&hidden, pixels = ThisDevice().pixels] {
        ThisDevice().pixels = pixels;
        ShowAll(hidden, true);
        isBusy = false;
    });
    ShowAll(hidden, false);
    ThisDevice().pixels = size.value_or(ThisDevice().pixels);
    // Read after the size was set, so that picture, file name and game agree in both cases, with
    // and without a given size.
    const int width = int(ThisDevice().pixels.x), height = int(ThisDevice().pixels.y);
    for (int frame = 0; frame < 3; ++frame) // components may take several frames to adapt to the new size
        co_await engine::NextFrame();
    try
    {
        EditorScreenshotCapture::CaptureOptions& options = EditorScreenshotCapture::Options();
        const std::string path = EditorScreenshotCapture::Save(
            engine::TakeScreenshot(width, height),
            engine::Format("{0}{1}x{2}_", options.fileNamePrefix, width, height), ".jpg");
        Log::I("截图已保存: " + path);
        // Handlers run while the game still has the capture size and the nodes are hidden, as
        // `restore` acts only when the coroutine ends.
        options.OnScreenshotTaken(path);
        co_return path;
    }
    catch (const std::exception& error)
    {
        Log::E(std::string("截图保存失败: ") + error.what());
        co_return "";
    }
}

Future<std::string> EditorScreenshotCapture::TakeScreenshotWithResolution(int width, int height,
                                                                          std::vector<Ref<Node>> hidden)
{
    constexpr int Longest = 16'384; // pixels per side, as for engine::SaveImage
    // Rejected before Capture, so the game isn't resized for a bad size. A side of exactly 16384
    // passes.
    if (width <= 0 || height <= 0 || width > Longest || height > Longest)
    {
        Log::E("无效的分辨率设置!");
        co_return "";
    }
    co_return co_await Capture(Vec2{float(width), float(height)}, std::move(hidden));
}

Future<std::string> EditorScreenshotCapture::TakeGameViewScreenshot(std::vector<Ref<Node>> hidden)
{
    return Capture({}, std::move(hidden));
}

void EditorScreenshotCapture::OpenScreenshotFolder()
{
    // With the error code, a failure is logged here instead of thrown, as it would be in Save.
    std::error_code error;
    std::filesystem::create_directories(GetScreenshotFolderPath(), error);
    if (error)
        return Log::E("无法创建截图文件夹: " + error.message());
    ThisDevice().OpenLink("file://" + GetScreenshotFolderPath());
}

} // namespace sdk
