#pragma once

#include "engine/host/Picture.h"
#include "framework/core/Names.h"
#include "framework/ui/UIViewAttribute.h"

namespace game
{

// Lets its node show what the screen has just shown, blurred, so that something else stands out before it.
class UIScreenshotBackground : public Component
{
public:
    void CaptureAndSetBackground(); // without what the node itself shows
    Task ClearBackground();

    static Picture ApplyBlur(Picture source, int iterations); // each mixes a pixel with its neighbours

private:
    void OnDestroy() override { Release(); }
    void Release();

    const int _downSample = Setting("downSample", 4); // how many times smaller than the screen the picture is
    const bool _applyBlur = Setting("applyBlur", true);
    const int _blurStrength = Setting("blurStrength", 3);
    const bool _useFadeAnimation = Setting("useFadeAnimation", false); // when it is cleared
    const float _fadeDuration = Setting("fadeDuration", 0.3f);
};

// Such a background behind all screens of that layer.
void SetBlurBackground(bool isShow, UILayer uiLayer);

} // namespace game
