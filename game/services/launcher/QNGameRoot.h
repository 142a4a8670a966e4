#pragma once

#include "sdk/core/log/Log.h"
#include "sdk/core/start/KivoPackage.h"

namespace game
{

// The root of the SDK's packages. The game has none.
class QNGameRoot : public sdk::KivoRoot
{
public:
    QNGameRoot() { sdk::Log::I("[QNGame] ---- KivoSDK  Init  Completed ---"); }
};

} // namespace game
