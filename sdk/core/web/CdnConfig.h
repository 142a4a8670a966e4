#pragma once

#include <string>
#include <vector>

namespace sdk
{

// Where files come from: "cdn_config" of remote configuration.
struct CdnConfig
{
    std::vector<std::string> Prefix; // addresses at the storage that stand for the content server
    std::string CdnPrefix, FallbackPrefix;
    int FatalThreshold = 5;
    bool Monitor = false;

    // What the text leaves out comes from the defaults.
    static CdnConfig FromJson(const std::string& json, const std::string& defaultStoragePrefix,
                              const std::string& defaultCdnPrefix);

    void Fields(auto& field)
    {
        field("category", Prefix), field("cdn", CdnPrefix), field("fallback", FallbackPrefix);
        field("fatal_threshold", FatalThreshold), field("monitor", Monitor);
    }
};

} // namespace sdk
