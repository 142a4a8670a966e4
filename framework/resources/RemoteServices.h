#pragma once

#include <string>

namespace game
{

// Builds the URLs of a package's files on the content server (CDN) and on its fallback.
struct RemoteServices
{
    std::string defaultHostServer, fallbackHostServer;
    std::string generation; // content generation; the server has a latest version for each
    std::string packageName;

    std::string GetRemoteMainURL(const std::string& fileName) const;
    std::string GetRemoteFallbackURL(const std::string& fileName) const;
};

} // namespace game
