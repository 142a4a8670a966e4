#pragma once

#include "framework/core/Singleton.h"
#include "game/player/GameTypes.h"

namespace game
{

// Holds which tab of the main menu is open.
class MainBarLogic : public Singleton<MainBarLogic>
{
public:
    EMainBarMode MainMode = EMainBarMode::None;

    static EMainBarMode ResolveMainMode(EMainBarMode mode);       // maps None and Home to Classic
    void ChangeMainMode(EMainBarMode mode, bool isForce = false); // isForce: sends the event in any case
};

} // namespace game
