#include "sdk/core/storage/KivoSettings.h"

#include "sdk/core/start/LaunchArgsService.h"
#include "sdk/core/storage/AppProperty.h"

namespace sdk
{

static constexpr auto DebugModeKey = "debug_mode";

static bool IsDebugModeKept()
{
    return AppProperty::GetBool(DebugModeKey, false);
}

KivoSettings::KivoSettings() : DebugMode(LaunchArgsService::GetBool("kivo_debug").value_or(IsDebugModeKept()))
{
    DebugMode.Calls(this, [](bool isOn) {
        if (isOn != IsDebugModeKept()) // a start need not write
            AppProperty::SetBool(DebugModeKey, isOn);
    });
}

} // namespace sdk
