#pragma once

#include "sdk/core/config/RemoteConfigManager.h"

namespace phone
{

// Plays the cloud service for remote configuration: its values stand in remote_config.json beside the saved
// data.
class ConfigFile : public sdk::IRemoteConfigService, public engine::Service
{
public:
    engine::Later<std::optional<std::string>> Fetch(float minimumInterval, float timeout) override;
};

} // namespace phone
