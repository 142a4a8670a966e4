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

    // From now on this is the latest version on the server. Its files have the names of the assets and of the
    // version.
    void Publish(const std::string& packageName, const std::string& version, const Files& assets);

    // The build brings this version.
    void Ship(const std::string& packageName, const std::string& version, const Files& assets);

    void Set(const GameSetting& setting); // up to the end of the test

    // The file is "Pond/Pond.version", the answer a Page, or whatever a server might say. Gives the answer
    // until now.
    std::string Answer(const std::string& file, const std::string& answer);
    std::vector<std::string> Asked(); // for these files, since the last call

    const std::string& Server() const { return _server.url; }

private:
    std::string AnswerTo(const std::string& path);

    TemporaryFolder _build;
    std::mutex _mutex;
    Files _answers;
    std::vector<std::string> _asked;
    WebServer _server; // the last member: it uses the others
};

// As the server has it.
std::string Scrambled(std::string asset);

} // namespace game
