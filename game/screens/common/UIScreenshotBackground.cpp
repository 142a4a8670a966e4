/*
 * Captures the screen into a sprite, blurs it on the CPU and removes it again. SetBlurBackground
 * keeps one named node under the UI root and reuses it for later calls. Each capture first stops a
 * running fade and releases the previous sprite, so that at most one picture belongs to the
 * component.
 */
#include "game/screens/common/UIScreenshotBackground.h"

#include "engine/assets/Assets.h"
#include "engine/values/Format.h"
#include "framework/App.h"
#include "framework/ui/UIKit.h"
#include "game/screens/common/ScreenshotManager.h"
#include <algorithm>

namespace game
{

void UIScreenshotBackground::CaptureAndSetBackground()
{
    StopTasks(); // a fade-out may be running
    Release();
    // An earlier fade-out leaves the alpha at 0.
    node.alpha = 1;
    Picture picture = ScreenshotManager::CaptureCameraView(_downSample);
    if (_applyBlur)
        picture = ApplyBlur(std::move(picture), _blurStrength);
    node.sprite = Assets::AddSprite(std::move(picture));
}

Task UIScreenshotBackground::ClearBackground()
{
    if (_useFadeAnimation)
        co_await node.FadeTo(0, _fadeDuration);
    Release();
}

void UIScreenshotBackground::Release()
{
    // Empties the node's sprite in the same step, so that it doesn't name an unloaded picture.
    Assets::Unload(std::exchange(node.sprite, ""));
}

void SetBlurBackground(bool isShow, UILayer uiLayer)
{
    const std::string name = "_backgroundImage";
    Ref<Node> root = App::UI->GetUIRoot(), image = root->FindChild(name);
    if (!image && isShow)
    {
        image = root->Add(name);
        image->anchor = {{0, 0}, {1, 1}};
        image->order = -1;
        image->Add<UIScreenshotBackground>();
    }
    // Clearing a background that was never shown creates nothing.
    if (!image)
        return;
    image->layer = ToText(uiLayer);
    image->Show(isShow);
    Ref<UIScreenshotBackground> background = image->Get<UIScreenshotBackground>();
    isShow ? background->CaptureAndSetBackground() : void(background->ClearBackground());
}

// ---------------------------------------------------------------- blurring

static uint32_t Average(uint32_t a, uint32_t b, uint32_t c)
{
    uint32_t average = 0;
    // The added 1 rounds to the nearest value: 10, 11 and 11 give 33 / 3 = 11, where 32 / 3 would
    // give 10.
    for (int shift : {0, 8, 16})
        average |= ((a >> shift & 255) + (b >> shift & 255) + (c >> shift & 255) + 1) / 3 << shift;
    return average;
}

// Box blur of three pixels: horizontal with a step of (1, 0), vertical with (0, 1). Repeats the edge pixels.
static Picture BlurAlong(const Picture& source, int stepX, int stepY)
{
    Picture blurred{source.width, source.height, {}};
    blurred.pixels.reserve(source.pixels.size());
    auto at = [&](int x, int y) {
        x = std::clamp(x, 0, source.width - 1), y = std::clamp(y, 0, source.height - 1);
        return source.pixels[size_t(y) * size_t(source.width) + size_t(x)];
    };
    for (int y = 0; y < source.height; ++y)
        for (int x = 0; x < source.width; ++x)
            blurred.pixels.push_back(Average(at(x - stepX, y - stepY), at(x, y), at(x + stepX, y + stepY)));
    return blurred;
}

Picture UIScreenshotBackground::ApplyBlur(Picture source, int iterations)
{
    // Two passes read 3 + 3 pixels instead of 9. Each iteration reaches one pixel further, so 3
    // iterations mix in pixels up to 3 away. With 0 iterations the picture stays as it is.
    for (int i = 0; i < iterations; ++i)
        source = BlurAlong(BlurAlong(source, 1, 0), 0, 1);
    return source;
}

} // namespace game
