/*
 * Stores downloaded level files and their manifests on disk, with one root folder per game style
 * and one folder per version below it. File errors are logged and come back as empty content or
 * false instead of exceptions. A version counts as active only if its manifest passes a check of
 * state, file counts and version name.
 */
#include "game/catalogs/LevelCache.h"

#include "engine/assets/Data.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/values/Texts.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include "game/catalogs/LevelTexts.h"
#include <filesystem>

namespace game
{

// _root is built from _dataFolder, so _dataFolder must stay declared before it in the class.
LevelCache::LevelCache(ENumGameStyle style)
    : _style(style), _dataFolder(ThisDevice().dataFolder),
      _root(_dataFolder + "/QNGame/" +
            (style == ENumGameStyle::Journey ? "LevelConfigs" : "ClassicLevelConfigs"))
{
}

bool LevelCache::HasRoom() const
{
    constexpr std::uintmax_t MinFreeBytes = 16 << 20;
    std::error_code ignored; // with an error, `available` is the highest number
    // If the free space can't be determined, the cache counts as having room, and a write may
    // still fail later.
    return !_dataFolder.empty() && std::filesystem::space(_dataFolder, ignored).available >= MinFreeBytes;
}

std::string LevelCache::FolderOf(const std::string& version) const
{
    return _root + "/" + version;
}

std::string LevelCache::Read(const std::string& path) const
{
    // Without a data folder the content is an empty string rather than nullopt, which skips the
    // warning below. A file that doesn't exist gives no warning either; only one that exists but
    // can't be read does.
    std::optional<std::string> content = _dataFolder.empty() ? "" : Files::Read(path);
    if (!content && Files::Exists(path))
        LogKit::W(Format("Read cached {0} level config failed: {1}, error=can't read the file",
                         GameStyleName(_style), path));
    return content.value_or("");
}

bool LevelCache::Write(const std::string& path, const std::string& content) const
{
    // Empty content is refused because Read returns an empty string for a missing file, so the two
    // couldn't be told apart.
    if (_dataFolder.empty() || content.empty())
        return false;
    try
    {
        // The exception goes to the handler below, so a full device is logged in the same way as a
        // failed write.
        if (!HasRoom())
            throw std::runtime_error("the device is nearly full");
        Files::Write(path, content);
        return true;
    }
    catch (const std::exception& error)
    {
        LogKit::W(Format("Write cached {0} level config failed: {1}, error={2}", GameStyleName(_style), path,
                         error.what()));
        return false;
    }
}

// ---------------------------------------------------------------- the manifests

std::string LevelCache::ManifestPath(const std::string& state) const
{
    return _root + "/" + state + "_manifest.json";
}

bool LevelCache::IsActiveManifestComplete(const LevelCatalogManifest& manifest) const
{
    // Journey takes its number of files from the manifest and needs at least one, while Classic
    // needs exactly LevelFileCount files.
    const bool hasItsFiles =
        manifest.isOfJourney
            ? manifest.fileCount > 0 && manifest.downloadedCount >= manifest.fileCount &&
                  manifest.catalogFile == LevelCatalogFileName
            : manifest.fileCount == LevelFileCount && manifest.downloadedCount == LevelFileCount;
    // The version must be usable as a file name, because FolderOf makes it a part of the path.
    return manifest.completed && manifest.state == "active" && IsSafeFileName(manifest.cfg_ver) &&
           hasItsFiles;
}

std::optional<LevelCatalogManifest> LevelCache::ReadActiveManifest() const
{
    if (_dataFolder.empty())
        return {};
    if (_style == ENumGameStyle::Journey)
        CleanupLegacyLevelConfigCache();
    const std::string path = ManifestPath("active");
    const std::string text = Read(path);
    if (Trim(text).empty())
    {
        LogKit::I(
            Format("[QNGame] Active {0} level catalog manifest miss. path={1}", GameStyleName(_style), path));
        return {};
    }
    // The style must be set before parsing, because Fields chooses the names by it: the file count
    // is stored as "levelCount" for Journey and as "fileCount" for Classic.
    LevelCatalogManifest manifest{.isOfJourney = _style == ENumGameStyle::Journey};
    if (JsonResult result = FromJson(text, manifest); !result)
    {
        LogKit::W(Format("[QNGame] Read {0} level catalog manifest failed. path={1}, error={2}",
                         GameStyleName(_style), path, result.error));
        return {};
    }
    if (IsActiveManifestComplete(manifest))
        return manifest;
    LogKit::W(
        Format("[QNGame] Active {0} level catalog manifest invalid. version={1}, state={2}, completed={3}",
               GameStyleName(_style), GetLogValue(manifest.cfg_ver), GetLogValue(manifest.state),
               manifest.completed));
    return {};
}

bool LevelCache::WriteManifest(const LevelCatalogManifest& manifest) const
{
    if (!Write(ManifestPath(manifest.state), ToJson(manifest)))
        return false;
    // The pending manifest goes only after the active one is written. If that write fails, the
    // record of the download is kept.
    if (manifest.state == "active")
        Delete(ManifestPath("pending"));
    return true;
}

void LevelCache::Delete(const std::string& path) const
{
    try
    {
        Files::Remove(path);
    }
    catch (const std::exception& error)
    {
        LogKit::W(Format("[QNGame] Delete file failed. path={0}, error={1}", path, error.what()));
    }
}

// Deletes the level files of early versions of the game, which were stored next to the manifests.
void LevelCache::CleanupLegacyLevelConfigCache() const
{
    int removed = 0;
    for (const std::string& name : Files::List(_root))
    {
        const std::string path = _root + "/" + name;
        const bool isJustWritten = name.ends_with(".new");
        std::error_code ignored;
        // Manifests, names ending in ".new" and anything but regular files stay, which includes
        // the folders of the versions. If the type of a path can't be read, is_regular_file
        // returns false and the path stays too.
        if (name.ends_with("_manifest.json") || isJustWritten ||
            !std::filesystem::is_regular_file(path, ignored))
            continue;
        Delete(path);
        ++removed;
    }
    if (removed)
        LogKit::I(Format("[QNGame] Legacy journey level config cache cleanup completed. removedFiles={0}",
                         removed));
}

} // namespace game
