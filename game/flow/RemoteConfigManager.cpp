/*
 * Fills the manager from a JSON asset while it is constructed, so no separate load call is needed.
 */
#include "game/flow/RemoteConfigManager.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Data.h"
#include "framework/core/LogKit.h"

namespace game
{

RemoteConfigManager::RemoteConfigManager()
{
    const std::string file = "Assets/QNGame/Bundles/Configs/RemoteConfigs.json";
    // A reported error is only logged; construction still completes, with whatever values the
    // fields hold by then.
    if (std::string error = FromJson(Assets::Bytes(file), *this).error; !error.empty())
        LogKit::E(file + ": " + error);
}

} // namespace game
