#pragma once

#include "engine/core/Service.h"
#include "engine/core/Value.h"

namespace sdk
{

// Switches that are kept between starts.
class KivoSettings : public engine::Service
{
public:
    static KivoSettings& Instance() { return engine::The<KivoSettings>(); }
    KivoSettings();

    engine::Value<bool> DebugMode; // --kivo_debug turns it on and off
};

} // namespace sdk
