#pragma once

#include "sdk/core/KivoPackage.h"
#include "sdk/core/Log.h"

namespace game
{

// The game has no packages of its own that would start with the SDK.
class QNGameRoot : public sdk::KivoRoot
{
public:
    QNGameRoot() { sdk::Log::I("[QNGame] ---- KivoSDK  Init  Completed ---"); }
};

} // namespace game
