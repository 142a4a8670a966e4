#pragma once

#include "AppPlayer.h"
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
    using Assets = std::map<std::string, std::string>; // by path

    PackagePlayer();

    // From now on this is the latest version. Its files have the names of the assets and of the version.
    void Publish(const std::string& packageName, const std::string& version, const Assets& assets);

    void Answer(const std::string& file, const std::string& answer); // "Pond/Pond.version", "HTTP/1.1 200 .."
    std::vector<std::string> Asked();                                // for these files, since the last call

    const std::string& Server() const { return _server.url; }

private:
    std::string AnswerTo(const std::string& path);

    std::mutex _mutex;
    Assets _answers; // by file
    std::vector<std::string> _asked;
    WebServer _server; // the last member: it uses the others
};

// As the server has it.
std::string Scrambled(std::string asset);

} // namespace game
