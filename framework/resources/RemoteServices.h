#pragma once

#include <string>

namespace game
{

// Where the content server has the files of a package.
struct RemoteServices
{
    std::string defaultHostServer, fallbackHostServer;
    std::string generation; // of the content that is asked for
    std::string packageName;

    std::string GetRemoteMainURL(const std::string& fileName) const;
    std::string GetRemoteFallbackURL(const std::string& fileName) const;
};

} // namespace game
