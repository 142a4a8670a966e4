#pragma once

#include "engine/assets/Data.h"
#include "engine/values/Format.h"
#include "game/catalogs/Gzip.h"
#include "game/catalogs/LevelData.h"
#include "game/player/GameTypes.h"
#include "kit/WebServer.h"
#include "sdk/core/values/Hash.h"
#include <map>
#include <mutex>
#include <utility>

namespace game
{

using namespace engine;

// A fake content server for levels.
class ContentServer
{
public:
    std::string Url() const { return _server.url; }

    void Put(const std::string& path, const std::string& answer)
    {
        std::lock_guard lock(_mutex);
        _answers[path] = answer;
    }

    // Publishes a version of the Journey with these levels, each of one pair. Returns its catalog.
    LevelCatalogConfig Publish(const std::string& version, const std::vector<std::string>& names,
                               ENumGameMode difficulty = ENumGameMode::Easy)
    {
        LevelCatalogConfig catalog{.catalogVersion = version};
        for (const std::string& name : names)
            AddLevel(catalog, {.gridConfig = {1},
                               .levelInfo = {.name = name, .difficulty = int(difficulty)},
                               .tiles = {{0, 0, 1}, {1, 0, 1}}});
        PutCatalog(version, catalog);
        return catalog;
    }

    // Publishes the file of another level of this catalog, which still needs PutCatalog.
    void AddLevel(LevelCatalogConfig& catalog, const JourneyLevelData& level)
    {
        const std::string file = GzipCompress(ToJson(level));
        const int id = int(catalog.levels.size()) + 1;
        catalog.levels.push_back(
            {id, Format("L {0}.bytes", id), sdk::HashOf(file, 64), (long long)file.size()});
        Put(Format("/{0}/L%20{1}.bytes", catalog.catalogVersion, id), GzipPage(file));
    }

    void PutCatalog(const std::string& version, const LevelCatalogConfig& catalog)
    {
        Put("/" + version + "/LevelCatalog.bytes", GzipPage(GzipCompress(ToJson(catalog))));
    }

    std::vector<std::string> TakeRequests() // paths requested since the last call
    {
        std::lock_guard lock(_mutex);
        return std::exchange(_asked, {});
    }

    std::function<bool()> isOpen = [] { return true; }; // while false, every request gets a 404

private:
    // Some servers label gzip files like this, as if they had compressed them themselves.
    static std::string GzipPage(const std::string& file)
    {
        return WebServer::Page(file, "200 OK", "Content-Encoding: gzip\r\n");
    }

    std::mutex _mutex;
    std::map<std::string, std::string> _answers;
    std::vector<std::string> _asked;
    WebServer _server{[this](const std::string& path) {
        std::lock_guard lock(_mutex);
        _asked.push_back(path);
        auto answer = _answers.find(path);
        return answer == _answers.end() || !isOpen() ? WebServer::Page("", "404 Not Found") : answer->second;
    }}; // the last member: it uses the others
};

} // namespace game
