/*
 * Measures the frame rate and shows it as a coloured label. OnFrame counts frames until more than
 * `_updateInterval` has passed, then stores the average and calls Write. Write also recomputes
 * size and position, so the label follows a change of resolution.
 */
#include "framework/utility/FPS.h"

#include "engine/host/Device.h"
#include "engine/tasks/Clock.h"
#include <charconv>
#include <cmath>

namespace game
{

FPS::FPS()
{
    _label->layer = "NotifyLayer";
    _label->pivot = {0, 1};
    _label->font.align = {0, 1};
}

void FPS::OnStart()
{
    _lastInterval = Clock::Real();
    Write();
}

void FPS::OnFrame(float)
{
    ++_frames;
    double now = Clock::Real();
    if (now <= _lastInterval + _updateInterval)
        return;
    _fps = _frames / (now - _lastInterval);
    _frames = 0;
    _lastInterval = now;
    Write();
}

void FPS::Write()
{
    char number[32];
    char* end = std::to_chars(number, std::end(number), _fps, std::chars_format::fixed, 1).ptr;
    _label->text = "FPS:" + std::string(number, end);
    _label->font.color = _fps > 50 ? Color{0, 1, 0} : _fps > 25 ? Color{1, 1, 0} : Color{1, 0, 0};

    const Device& device = ThisDevice();
    float unit = device.UnitsPerPixel();
    // At a width of 1080 pixels the font is floor(57.6) = 57 pixels high, then converted to canvas
    // units.
    _label->font.size = std::floor(device.pixels.x * 40 / 750) * unit;
    _label->size = Vec2{500, 300} * unit;
    _label->SetWorldPosition(device.ToWorld({0, 0}));
}

} // namespace game
