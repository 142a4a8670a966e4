#include "sdk/uikit/EditorScreenshotCapture.h"

#include "engine/core/Clock.h"
#include "engine/core/Finally.h"
#include "engine/host/Device.h"
#include "engine/host/Picture.h"
#include "sdk/core/log/Log.h"
#include <filesystem>

namespace sdk
{

using engine::ThisDevice;

std::string EditorScreenshotCapture::GetScreenshotFolderPath()
{
    return ThisDevice().dataFolder + "/Screenshots";
}

std::string EditorScreenshotCapture::Save(const engine::Picture& picture, const std::string& name,
                                          const std::string& ending)
{
    const std::string time =
        engine::Clock::Text("%Y%m%d_%H%M%S", engine::Clock::Local(engine::Clock::UnixMs()));
    const std::string path = GetScreenshotFolderPath() + "/" + name + time + ending;
    std::filesystem::create_directories(GetScreenshotFolderPath());
    engine::SaveImage(path, picture);
    return path;
}

static void ShowAll(const std::vector<Ref<Node>>& nodes, bool isShown)
{
    for (const Ref<Node>& node : nodes)
        if (node)
            node->Show(isShown);
}

Future<std::string> EditorScreenshotCapture::TakeScreenshotWithResolution(int width, int height,
                                                                          std::vector<Ref<Node>> hidden)
{
    if (width <= 0 || height <= 0)
    {
        Log::E("无效的分辨率设置!");
        co_return "";
    }
    std::erase_if(hidden, [](const Ref<Node>& node) { return !node || !node->Shown(); });
    engine::Finally restore([&hidden, pixels = ThisDevice().pixels] {
        ThisDevice().pixels = pixels;
        ShowAll(hidden, true);
    });
    ShowAll(hidden, false);
    ThisDevice().pixels = {float(width), float(height)};
    for (int frame = 0; frame < 3; ++frame) // components may take several frames to adapt to the new size
        co_await engine::NextFrame();
    try
    {
        const std::string path = Save(engine::TakeScreenshot(width, height),
                                      engine::Format("Screenshot_{0}x{1}_", width, height), ".jpg");
        Log::I("截图已保存: " + path);
        co_return path;
    }
    catch (const std::exception& error)
    {
        Log::E(std::string("截图保存失败: ") + error.what());
        co_return "";
    }
}

Future<std::string> EditorScreenshotCapture::TakeGameViewScreenshot(std::vector<Ref<Node>> hidden)
{
    const Vec2 pixels = ThisDevice().pixels;
    return TakeScreenshotWithResolution(int(pixels.x), int(pixels.y), std::move(hidden));
}

void EditorScreenshotCapture::OpenScreenshotFolder()
{
    std::error_code ignored; // the system then reports the missing folder
    std::filesystem::create_directories(GetScreenshotFolderPath(), ignored);
    ThisDevice().OpenLink("file://" + GetScreenshotFolderPath());
}

} // namespace sdk
