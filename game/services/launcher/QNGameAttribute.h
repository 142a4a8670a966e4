#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

// The game reports its levels itself, with each event.
class QNGameAttribute : public sdk::IGameAttributeDelegate
{
public:
    std::string LevelName() const override { return "1"; }
    int Level() const override { return 1; }
    int BestLevel() const override { return 0; }
};

} // namespace game
