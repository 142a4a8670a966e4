#include "engine/assets/Assets.h"
#include "engine/core/Log.h"
#include "engine/core/Service.h"
#include "engine/core/Threads.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/LevelChecks.h"
#include "game/catalogs/Packing.h"

namespace game
{

using namespace engine;

namespace
{

using Levels = std::shared_ptr<const ClassicModeData>;

struct ClassicLevels : Service
{
    std::vector<Levels> modes; // Easy, Normal, Hard; all or none
};

Later<Levels> Load(std::string mode, std::string file)
{
    std::string path = "Assets/QNGame/Bundles/Configs/" + file;
    std::string bytes = Assets::Bytes(path);
    if (bytes.empty())
    {
        Log::Warning("Classic level bundled file not found: " + path);
        co_return nullptr;
    }
    try
    {
        auto data = co_await InBackground([bytes] { return Decoded<ClassicModeData>(bytes); });
        std::string fault = FaultIn(*data, mode, path);
        if (fault.empty())
            co_return data;
        Log::Warning(fault);
    }
    catch (const std::exception& error)
    {
        Log::Warning("Classic level data deserialize failed. path=" + path + ", error=" + error.what());
    }
    co_return nullptr;
}

} // namespace

Later<Levels> ClassicLevelCatalogLogic::EnsureClassicDataAsync(ENumGameMode mode)
{
    if (mode < ENumGameMode::Easy || mode > ENumGameMode::Hard)
        co_return nullptr;
    if (The<ClassicLevels>().modes.empty())
    {
        Levels easy = co_await Load("Easy", "classiceasydata.json");
        Levels normal = easy ? co_await Load("Normal", "classicnormaldata.json") : nullptr;
        Levels hard = normal ? co_await Load("Hard", "classicharddata.json") : nullptr;
        if (!hard)
            co_return nullptr;
        The<ClassicLevels>().modes = {easy, normal, hard};
    }
    co_return The<ClassicLevels>().modes[size_t(mode) - size_t(ENumGameMode::Easy)];
}

} // namespace game
