/*
 * Reads CDN settings from JSON and puts the caller's defaults where a value is still empty.
 */
#include "sdk/core/web/CdnConfig.h"

#include "engine/assets/Data.h"

namespace sdk
{

CdnConfig CdnConfig::FromJson(const std::string& json, const std::string& defaultStoragePrefix,
                              const std::string& defaultCdnPrefix)
{
    CdnConfig config;
    engine::FromJson(json, config);
    // The storage prefix is the default for both this list, as its only element, and
    // FallbackPrefix.
    if (config.Prefix.empty())
        config.Prefix = {defaultStoragePrefix};
    if (config.CdnPrefix.empty())
        config.CdnPrefix = defaultCdnPrefix;
    if (config.FallbackPrefix.empty())
        config.FallbackPrefix = defaultStoragePrefix;
    return config;
}

} // namespace sdk
