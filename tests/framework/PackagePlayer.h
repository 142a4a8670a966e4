#pragma once

#include "AppPlayer.h"
#include "framework/resources/GameSetting.h"
#include "kit/WebServer.h"
#include <map>
#include <mutex>

namespace game
{

using engine::WebServer;

// Starts the application with a content server, whose files are scrambled with the keys 1 and 2.
class PackagePlayer : public AppPlayer
{
public:
    using Files = std::map<std::string, std::string>;

    PackagePlayer();

    // Puts a new version of a package on the server. `assets` has the content of each asset by its path.
    void Publish(const std::string& packageName, const std::string& version, const Files& assets);

    // Adds a version of a package to the files shipped with the build.
    void Ship(const std::string& packageName, const std::string& version, const Files& assets,
              const std::string& generation = "7");

    void SetGameSetting(const GameSetting& setting); // until the end of the test

    // Sets the server's response for a file like "Pond/Pond.version": a Page, or any text to test a faulty
    // server. Returns the previous response.
    std::string SetResponse(const std::string& file, const std::string& answer);
    std::vector<std::string> RequestedFiles(); // the files requested since the last call

    const std::string& Server() const { return _server.url; }

private:
    std::string HandleRequest(const std::string& path);

    TemporaryFolder _build;
    std::mutex _mutex;
    Files _responses;
    std::vector<std::string> _requestedFiles;
    WebServer _server; // the last member: it uses the others
};

// The content of an asset as stored on the server.
std::string Encrypted(std::string asset);

} // namespace game
