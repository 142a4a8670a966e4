#pragma once

#include <string>
#include <vector>

namespace sdk
{

// CDN settings, as an app can store them in its remote config. This game doesn't.
struct CdnConfig
{
    std::vector<std::string> Prefix; // storage URLs that CdnPrefix replaces
    std::string CdnPrefix, FallbackPrefix;
    int FatalThreshold = 5;
    bool Monitor = false;

    // Missing and empty members get the defaults.
    static CdnConfig FromJson(const std::string& json, const std::string& defaultStoragePrefix,
                              const std::string& defaultCdnPrefix);

    void Fields(auto& field)
    {
        field("category", Prefix), field("cdn", CdnPrefix), field("fallback", FallbackPrefix);
        field("fatal_threshold", FatalThreshold), field("monitor", Monitor);
    }
};

} // namespace sdk
