/*
 * Finds the file behind an asset path in a list of search folders, where the folder added last
 * wins. ResolveAsset caches what Find returns, and Find tries the names from CandidateFiles in one
 * folder after the other. Cached files, sprite locations, templates and fonts depend on the
 * folders, so each function that changes the list ends with ClearCaches.
 */
#include "assets/Lookup.h"

#include "drawing/Sprite.h"
#include "drawing/TextLayout.h"
#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "templates/Prototype.h"
#include <algorithm>
#include <filesystem>
#include <set>
#include <unordered_map>

namespace engine
{

namespace fs = std::filesystem;

static std::vector<fs::path> folders;                         // the latest first
static std::unordered_map<std::string, std::string> resolved; // asset path to file, except missing ones

// Whether a search folder is `outer` or lies in it.
static bool IsIn(const fs::path& folder, const std::string& outer)
{
    // The slashes at the end keep siblings apart: /data/ab/ doesn't start with /data/a/. `outer`
    // must come without a slash at its end.
    return (folder / "").string().starts_with(outer + "/");
}

// All files in the folder and below it. Another thread may delete the folder meanwhile, as after an update of a
// package, so errors only end the list.
static std::vector<fs::path> FilesBelow(const fs::path& folder)
{
    std::vector<fs::path> files;
    std::error_code error;
    for (fs::recursive_directory_iterator each(folder, error), end; each != end; each.increment(error))
        if (std::error_code ignored; each->is_regular_file(ignored))
            files.push_back(each->path());
    return files;
}

static void ClearCaches()
{
    resolved.clear();
    Sprite::ForgetLocations();
    ClearTemplateCache();
    std::vector<std::string> fonts;
    for (const fs::path& folder : folders)
        for (const fs::path& file : FilesBelow(folder / "Fonts"))
            fonts.push_back(file);
    SetFontFiles(fonts);
}

void Assets::AddFolder(const std::string& folder)
{
    // A folder that is added again moves to the front instead of being listed twice.
    std::erase(folders, folder);
    folders.insert(folders.begin(), folder);
    ClearCaches();
}

void Assets::RemoveFolder(const std::string& folder)
{
    // Search folders below the given one go as well.
    std::erase_if(folders, [&](const fs::path& each) { return IsIn(each, folder); });
    ClearCaches();
}

bool Assets::HasFolder(const std::string& folder)
{
    return std::ranges::count(folders, fs::path(folder)) > 0;
}

void RemoveAssetFolders()
{
    folders.clear();
    ClearCaches();
}

static bool IsInsideFolder(const fs::path& asset)
{
    // Compares whole path components, so a..b/c is accepted and a/../b is not.
    return asset.is_relative() && std::ranges::find(asset, "..") == asset.end();
}

static std::string WithoutAtlas(std::string asset)
{
    // With the slash, only sprites in an atlas match: Icons.spriteatlas/star becomes Icons/star,
    // while Icons.spriteatlas itself stays unchanged.
    static const std::string Ending = ".spriteatlas/";
    size_t at = asset.find(Ending);
    return at == asset.npos ? asset : asset.replace(at, Ending.size(), "/");
}

static std::vector<std::string> CandidateFiles(const std::string& asset)
{
    fs::path path = WithoutAtlas(asset);
    auto with = [&](const char* ending) { return fs::path(path).replace_extension(ending).string(); };
    if (path.extension() == ".png")
        return {with(".svg"), path.string()};
    if (path.extension() == ".prefab")
        return {with(".json")};
    // Endings are appended, not replaced, so v1.2 is looked up as v1.2.json rather than v1.json.
    return {path.string(), path.string() + ".json", path.string() + ".svg", path.string() + ".png"};
}

static std::string Find(const std::string& asset, const std::string& ignoredFolder = "")
{
    if (!IsInsideFolder(asset))
        return "";
    std::error_code ignored;
    for (const fs::path& folder : folders)
    {
        if (!ignoredFolder.empty() && IsIn(folder, ignoredFolder))
            continue;
        fs::path atlas = folder / fs::path(asset).replace_extension();
        if (asset.ends_with(".spriteatlas") && fs::is_directory(atlas, ignored))
            return atlas;
        // All candidates are tried before the next folder, so for X.png, an X.png in the latest
        // folder wins over an X.svg in an older one.
        for (const std::string& file : CandidateFiles(asset))
            if (fs::is_regular_file(folder / file, ignored))
                return folder / file;
    }
    return "";
}

std::optional<std::string> Assets::BytesOutside(const std::string& folder, const std::string& path)
{
    // Calls Find directly, because the cached result of ResolveAsset may lie in the folder to be
    // ignored.
    return Files::Read(Find(path, folder));
}

std::string ResolveAsset(const std::string& asset)
{
    if (auto found = resolved.find(asset); found != resolved.end())
        return found->second;
    std::string file = Find(asset);
    // A miss isn't stored, so a file that is created later is found without clearing the caches.
    if (!file.empty())
        resolved[asset] = file;
    return file;
}

std::vector<std::string> AllSprites()
{
    std::set<std::string> names; // a set, as several folders may have the same path
    for (const fs::path& folder : folders)
        for (const fs::path& file : FilesBelow(folder))
            if (file.extension() == ".svg")
                names.insert(file.lexically_relative(folder));
    return {names.begin(), names.end()};
}

std::string WithDefaultExtension(const std::string& asset, const std::string& extension)
{
    // Whatever follows the last dot of the name counts as an extension, so v1.2 gets nothing
    // appended.
    return fs::path(asset).has_extension() ? asset : asset + extension;
}

} // namespace engine
