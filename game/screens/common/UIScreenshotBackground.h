#pragma once

#include "engine/host/Picture.h"
#include "framework/core/UsingEngine.h"
#include "framework/ui/UIViewAttribute.h"

namespace game
{

// Shows a blurred screenshot of the current screen on its node, as a background for what is drawn above it.
// Not used yet.
class UIScreenshotBackground : public Component
{
public:
    void CaptureAndSetBackground(); // the screenshot doesn't contain the old background
    Task ClearBackground();

    static Picture ApplyBlur(Picture source, int iterations); // each iteration averages 3 x 3 pixels

private:
    void OnDestroy() override { Release(); }
    void Release();

    const int _downSample = Setting("downSample", 4); // divides width and height of the screenshot
    const bool _applyBlur = Setting("applyBlur", true);
    const int _blurStrength = Setting("blurStrength", 3);
    const bool _useFadeAnimation = Setting("useFadeAnimation", false); // whether ClearBackground fades out
    const float _fadeDuration = Setting("fadeDuration", 0.3f);
};

// Shows or clears such a background behind all screens of that layer.
void SetBlurBackground(bool isShow, UILayer uiLayer);

} // namespace game
