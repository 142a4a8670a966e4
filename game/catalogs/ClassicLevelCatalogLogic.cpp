/*
 * Supplies the Classic levels of a mode from the selected set, or straight from the shipped files.
 * ClassicLevels tells the shared catalog logic how to load a shipped or downloaded set and which
 * files a download consists of. Both ways of loading end in Read, which parses the three files on
 * a worker thread and gives either a complete set or null. The files, the entries of `modeFiles`
 * and the parsed modes share one order, by which ModeOf picks its result.
 */
#include "engine/assets/Assets.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Texts.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "game/catalogs/Catalogs.h"
#include "game/catalogs/LevelCatalogLogic.h"
#include "game/catalogs/LevelFiles.h"
#include "game/catalogs/LevelTexts.h"
#include <algorithm>

namespace game
{
namespace
{

const std::string shippedFolder = "Assets/QNGame/Bundles/Configs";

// One file per mode. If any of them is invalid, none is used.
const std::vector<LevelCatalogEntry> modeFiles = {
    {.id = int(ENumGameMode::Easy), .file = "classiceasydata.json"},
    {.id = int(ENumGameMode::Normal), .file = "classicnormaldata.json"},
    {.id = int(ENumGameMode::Hard), .file = "classicharddata.json"}};

class ClassicLevels : public LevelCatalogLogic
{
public:
    ClassicLevels() : LevelCatalogLogic(ENumGameStyle::Classic) {}

    // The assets are read on the calling thread, and just the parsing goes to a worker. No version
    // is passed on, so Read takes it from the files.
    Future<Levels> LoadShipped() override
    {
        std::vector<std::string> files;
        for (const LevelCatalogEntry& mode : modeFiles)
        {
            const std::string path = shippedFolder + "/" + mode.file;
            // A missing file still takes its place in the list, since Read matches files to modes
            // by index.
            files.push_back(Assets::Bytes(path));
            if (files.back().empty())
                LogKit::W("Classic level bundled file not found: " + path);
        }
        return RunOnWorker([=] { return Read(files, {.isShipped = true, .path = shippedFolder}); });
    }

protected:
    // Unlike the shipped files, these are also read from storage on the worker. The manifest's
    // version is passed along, so Read keeps it whatever the files say.
    Future<Levels> LoadDownloaded(LevelCatalogManifest manifest) override
    {
        const LevelCache cache(ENumGameStyle::Classic);
        return RunOnWorker([=] {
            const std::string folder = cache.FolderOf(manifest.cfg_ver);
            std::vector<std::string> files;
            for (const LevelCatalogEntry& mode : modeFiles)
                files.push_back(cache.Read(folder + "/" + mode.file));
            return Read(files, {.version = manifest.cfg_ver, .path = folder});
        });
    }

    // Nothing has to be looked up, as the files are the same three for each version. The check run
    // on a file is the parser that Read uses, so what passes here can also be loaded later.
    Future<std::shared_ptr<PendingLevels>> FindFiles(RemoteLevels remote) override
    {
        LogKit::I(Format("[QNGame] Pending classic level catalog download begin. version={0}, cacheKey={1}",
                         remote.version, remote.CacheKey()));
        co_return std::make_shared<PendingLevels>(
            PendingLevels{.style = ENumGameStyle::Classic,
                          .remote = remote,
                          .files = modeFiles,
                          .manifest = {.cfg_ver = remote.version, .fileCount = LevelCache::LevelFileCount},
                          .isValid = [](const auto& file, const auto& entry, const auto& path) {
                              return ReadClassicMode(file, entry, path) != nullptr;
                          }});
    }

private:
    // Called on a worker thread. If `levels` has no version, it gets the highest version found in the files.
    static Levels Read(const std::vector<std::string>& files, LevelPackage levels)
    {
        std::string newest;
        for (size_t i = 0; i < modeFiles.size(); ++i)
        {
            const auto mode = ReadClassicMode(files[i], modeFiles[i], levels.path + "/" + modeFiles[i].file);
            // One bad file rejects the whole set, so a request for Easy gets nothing if just the
            // Hard file is invalid.
            if (!mode)
                return nullptr;
            if (const std::string version = Trim(mode->ver); CompareConfigVersion(version, newest) > 0)
                newest = version;
            // A negative count adds nothing: 100, -1 and 50 add up to 150.
            levels.levelCount += std::max(mode->levelCount, 0);
            levels.modes.push_back(mode);
        }
        if (levels.version.empty())
            levels.version = newest;
        LogKit::I(Format("[QNGame] Classic level data load from {0}. version={1}, path={2}",
                         levels.isShipped ? "bundled" : "cache", levels.version, levels.path));
        return std::make_shared<LevelPackage>(levels);
    }
};

// Turns the mode into its position in `modeFiles`: Hard is third there and gives modes[2]. The
// result is null without levels or for a mode that has no file.
std::shared_ptr<const ClassicModeData> ModeOf(const Levels& levels, ENumGameMode mode)
{
    const auto file = std::ranges::find(modeFiles, int(mode), &LevelCatalogEntry::id);
    return levels && file != modeFiles.end() ? levels->modes[size_t(file - modeFiles.begin())] : nullptr;
}

} // namespace

Future<std::shared_ptr<const ClassicModeData>>
ClassicLevelCatalogLogic::EnsureClassicDataAsync(ENumGameMode mode)
{
    // Waits only if no set is selected yet. If that gives none either, ModeOf passes the null on.
    Levels levels = The<ClassicLevels>().Selected();
    if (!levels)
    {
        levels = co_await The<ClassicLevels>().GetLevelsAsync();
        LogKit::I("ClassicModel Init...");
    }
    co_return ModeOf(levels, mode);
}

Future<std::shared_ptr<const ClassicModeData>>
ClassicLevelCatalogLogic::LoadShippedClassicDataAsync(ENumGameMode mode)
{
    // Bypasses Selected and GetLevelsAsync, and parses the shipped files anew on each call.
    co_return ModeOf(co_await The<ClassicLevels>().LoadShipped(), mode);
}

void ClassicLevelCatalogLogic::TryRefreshRemoteLevelCatalog()
{
    The<ClassicLevels>().TryRefreshRemoteLevelCatalog();
}

} // namespace game
