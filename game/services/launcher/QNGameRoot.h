#pragma once

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoPackage.h"

namespace game
{

// The game has no packages of its own that would start with the SDK.
class QNGameRoot : public sdk::KivoRoot
{
public:
    QNGameRoot() { sdk::Log::I("[QNGame] ---- KivoSDK  Init  Completed ---"); }
};

} // namespace game
