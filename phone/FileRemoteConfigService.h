#pragma once

#include "sdk/core/config/RemoteConfigManager.h"

namespace phone
{

// Remote configuration without a server: reads the values from remote_config.json in the data folder.
class FileRemoteConfigService : public sdk::IRemoteConfigService, public engine::Service
{
public:
    engine::Future<std::optional<std::string>> Fetch(float minimumInterval, float timeout) override;
};

} // namespace phone
