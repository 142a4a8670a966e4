#pragma once

#include "sdk/core/start/IKivoSdkProtocol.h"

namespace game
{

// Constant values: the game sends its level as a parameter of each event.
class QNGameAttribute : public sdk::IGameAttributeDelegate
{
public:
    std::string LevelName() const override { return "1"; }
    int Level() const override { return 1; }
    int BestLevel() const override { return 0; }
};

} // namespace game
