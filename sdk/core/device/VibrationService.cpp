#include "sdk/core/device/VibrationService.h"

#include "engine/assets/Data.h"
#include "engine/tasks/Task.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

static void Vibrate(const std::string& style, int effect)
{
    const std::string data = engine::ToJson(VibrateData{.style = style, .effect = effect});
    PlatformServices::Use<IVibrationLib>([&](IVibrationLib& lib) { lib.Vibrate("Vibrate", data); });
}

static engine::Task VibrateTwice(std::string style, int effect, float gap)
{
    Vibrate(style, effect);
    co_await engine::Seconds(gap);
    Vibrate(style, effect);
}

bool VibrationService::HasVibrator()
{
    return PlatformServices::Query(&IVibrationLib::HasVibrator).value_or(false);
}

void VibrationService::Light()
{
    Vibrate("Light", 2);
}
void VibrationService::Medium()
{
    Vibrate("Medium", 0);
}
void VibrationService::Heavy()
{
    Vibrate("Heavy", 5);
}
void VibrationService::Success()
{
    VibrateTwice("Success", 0, 0.08f);
}
void VibrationService::Warning()
{
    VibrateTwice("Warning", 2, 0.1f);
}
void VibrationService::Error()
{
    VibrateTwice("Error", 1, 0.05f);
}

} // namespace sdk
