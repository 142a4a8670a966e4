#include "sdk/core/device/VibrationService.h"

#include "engine/assets/Data.h"
#include "engine/core/Task.h"
#include "sdk/core/start/PlatformServices.h"

namespace sdk
{

static void Vibrate(const std::string& style, int effect)
{
    if (auto lib = PlatformServices::Find<IVibrationLib>())
        lib->Vibrate("Vibrate", engine::ToJson(VibrateData{.style = style, .effect = effect}));
}

static engine::Task VibrateTwice(std::string style, int effect, float gap)
{
    Vibrate(style, effect);
    co_await engine::Seconds(gap);
    Vibrate(style, effect);
}

bool VibrationService::HasVibrator()
{
    auto lib = PlatformServices::Find<IVibrationLib>();
    return lib && lib->HasVibrator();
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
