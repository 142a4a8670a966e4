#include "engine/assets/Assets.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "engine/core/Threads.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/LevelChecks.h"
#include "game/catalogs/Packing.h"
#include <algorithm>
#include <map>

namespace game
{

using namespace engine;

namespace
{

using Level = std::shared_ptr<const JourneyLevelData>;
using Catalog = std::shared_ptr<const LevelCatalogConfig>;

const std::string folder = "Assets/QNGame/Bundles/Configs/Levels/";

struct JourneyLevels : Service
{
    Catalog catalog;
    std::map<int, Level> levels;
};

Later<Catalog> LoadCatalog()
{
    std::string path = folder + "LevelCatalog.bytes";
    std::string bytes = Assets::Bytes(path);
    if (bytes.empty())
    {
        Log::Error("Journey level catalog is empty at " + path);
        co_return nullptr;
    }
    try
    {
        auto catalog =
            co_await InBackground([bytes] { return Decoded<LevelCatalogConfig>(Unpacked(bytes)); });
        std::string fault = FaultIn(*catalog, path);
        if (fault.empty())
            co_return catalog;
        Log::Warning(fault);
    }
    catch (const std::exception& error)
    {
        Log::Error("Journey level catalog deserialize failed at " + path + ". " + error.what());
    }
    co_return nullptr;
}

std::shared_ptr<JourneyLevelData> DecodedLevel(const std::string& bytes, const LevelCatalogEntry& entry)
{
    if ((long long)bytes.size() != entry.size || HashOf(bytes, entry.hash.size()) != entry.hash)
        throw std::runtime_error("It is not the file that the catalog names.");
    return Decoded<JourneyLevelData>(Unpacked(bytes));
}

void ApplyLevelConfigMetadata(JourneyLevelData& level, const std::string& file, const std::string& version)
{
    level.configName = file;
    level.configVersion = version;
    level.configSource = "local";
    if (level.version.empty())
        level.version = version;
    if (level.levelInfo.name.empty())
        level.levelInfo.name = file.substr(0, file.rfind('.'));
}

Later<Level> LoadLevel(LevelCatalogEntry entry, std::string version)
{
    std::string path = folder + entry.file;
    std::string bytes = Assets::Bytes(path);
    if (bytes.empty())
    {
        Log::Warning("Journey level bundled file not found: " + path);
        co_return nullptr;
    }
    try
    {
        auto level = co_await InBackground([=] { return DecodedLevel(bytes, entry); });
        ApplyLevelConfigMetadata(*level, entry.file, version);
        std::string fault = FaultIn(*level, path);
        if (fault.empty())
            co_return level;
        Log::Warning(fault);
    }
    catch (const std::exception& error)
    {
        Log::Error("Journey level deserialize failed at " + path + ". " + error.what());
    }
    co_return nullptr;
}

} // namespace

Later<Level> JourneyLevelCatalogLogic::EnsureLevelDataAsync(int level)
{
    Catalog& catalog = The<JourneyLevels>().catalog;
    if (!catalog)
        catalog = co_await LoadCatalog();
    if (!catalog)
        co_return nullptr;

    int id = (std::max(level, 1) - 1) % GetCatalogLevelCount(*catalog) + 1;
    Level& known = The<JourneyLevels>().levels[id];
    if (!known)
    {
        auto entry = std::ranges::find(catalog->levels, id, &LevelCatalogEntry::id);
        known = co_await LoadLevel(*entry, catalog->catalogVersion);
    }
    co_return known;
}

} // namespace game
