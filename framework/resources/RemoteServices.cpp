#include "framework/resources/RemoteServices.h"

#include "sdk/core/web/Url.h"

namespace game
{

// Only the .version file depends on the generation: the names of all other files contain their version.
static std::string UrlOf(const RemoteServices& services, const std::string& server,
                         const std::string& fileName)
{
    std::string url = server + "/Bundles/Android/" + services.packageName + "/" + fileName;
    return fileName.ends_with(".version") ? url + "?generation=" + sdk::Url::Escape(services.generation)
                                          : url;
}

std::string RemoteServices::GetRemoteMainURL(const std::string& fileName) const
{
    return UrlOf(*this, defaultHostServer, fileName);
}

std::string RemoteServices::GetRemoteFallbackURL(const std::string& fileName) const
{
    return UrlOf(*this, fallbackHostServer, fileName);
}

} // namespace game
