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

using JourneyLevelCatalogLogic::Level;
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

static int IdOf(const LevelCatalogConfig& catalog, int level)
{
    return (std::max(level, 1) - 1) % GetCatalogLevelCount(catalog) + 1;
}

Task JourneyLevelCatalogLogic::InitAsync()
{
    if (The<JourneyLevels>().catalog)
        co_return;
    Catalog catalog = co_await LoadCatalog();
    The<JourneyLevels>().catalog = catalog;
}

Later<Level> JourneyLevelCatalogLogic::EnsureLevelDataAsync(int level)
{
    co_await InitAsync();
    Catalog catalog = The<JourneyLevels>().catalog;
    if (!catalog)
        co_return nullptr;
    if (Level known = GetCachedLevelData(level))
        co_return known;
    int id = IdOf(*catalog, level);
    Level loaded = co_await LoadLevel(*std::ranges::find(catalog->levels, id, &LevelCatalogEntry::id),
                                      catalog->catalogVersion);
    if (loaded)
        The<JourneyLevels>().levels[id] = loaded;
    co_return loaded;
}

Level JourneyLevelCatalogLogic::GetCachedLevelData(int level)
{
    const JourneyLevels& all = The<JourneyLevels>();
    auto known = all.catalog ? all.levels.find(IdOf(*all.catalog, level)) : all.levels.end();
    return known == all.levels.end() ? nullptr : known->second;
}

int JourneyLevelCatalogLogic::CurrentLevelCount()
{
    const Catalog& catalog = The<JourneyLevels>().catalog;
    return catalog ? GetCatalogLevelCount(*catalog) : 0;
}

std::string JourneyLevelCatalogLogic::CurrentConfigVersion()
{
    const Catalog& catalog = The<JourneyLevels>().catalog;
    return catalog ? catalog->catalogVersion : "local";
}

void JourneyLevelCatalogLogic::PrefetchNextLevelData(int currentLevel)
{
    EnsureLevelDataAsync(currentLevel + 1);
}

} // namespace game
