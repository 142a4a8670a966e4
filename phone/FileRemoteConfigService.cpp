/*
 * Serves the configuration from a local file, ignoring both time parameters. Without a data folder
 * or file content, the result is an empty string, not nullopt.
 */
#include "phone/FileRemoteConfigService.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"

namespace phone
{

engine::Future<std::optional<std::string>> FileRemoteConfigService::Fetch(float /*minimumInterval*/,
                                                                          float /*timeout*/)
{
    const std::string& folder = engine::ThisDevice().dataFolder;
    co_return folder.empty() ? "" : engine::Files::Read(folder + "/remote_config.json").value_or("");
}

} // namespace phone
