/*
 * Resolves the requested menu tab, remembers it and announces changes by event.
 */
#include "game/flow/MainBarLogic.h"

#include "framework/App.h"
#include "game/player/EventDefines.h"

namespace game
{

EMainBarMode MainBarLogic::ResolveMainMode(EMainBarMode mode)
{
    return mode == EMainBarMode::None || mode == EMainBarMode::Home ? EMainBarMode::Classic : mode;
}

void MainBarLogic::ChangeMainMode(EMainBarMode mode, bool isForce)
{
    EMainBarMode next = ResolveMainMode(mode);
    // The new tab is stored before the event goes out, so listeners reading MainMode already see
    // it.
    if (std::exchange(MainMode, next) != next || isForce)
        App::Event->DispatchEvent(EventDefines::OnChangeMainBarMode, next);
}

} // namespace game
