#pragma once

#include "framework/core/Singleton.h"
#include "game/flow/GameTypes.h"

namespace game
{

// Which tab of the menu is open.
class MainBarLogic : public Singleton<MainBarLogic>
{
public:
    EMainBarMode MainMode = EMainBarMode::None;

    static EMainBarMode ResolveMainMode(EMainBarMode mode);       // that really stands for it
    void ChangeMainMode(EMainBarMode mode, bool isForce = false); // force: also tells when it is open already
};

} // namespace game
