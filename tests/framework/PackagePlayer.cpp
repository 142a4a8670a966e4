/*
 * Builds packages of scrambled assets and offers them either through a local web server or as
 * files shipped with the build. Both ways share FilesOf, which names the files, scrambles them and
 * writes the manifest. The server looks up its answers in a map that tests may change at any time,
 * so a mutex guards the map and the list of requests.
 */
#include "PackagePlayer.h"

#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "framework/resources/BuildinFileManifest.h"
#include "framework/resources/EncryptoHTXOR.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/PackageManifest.h"
#include "sdk/core/values/Hash.h"
#include <algorithm>
#include <utility>

namespace game
{

std::string Encrypted(std::string asset)
{
    // Works on the copy taken as the parameter. The keys must match headKey and tailKey in the
    // settings, or the application cannot read the assets.
    EncryptoHTXOR::XORBytes(asset, 1, 2);
    return asset;
}

PackagePlayer::PackagePlayer() : _server([this](const std::string& path) { return HandleRequest(path); })
{
    _server.supportsRanges = true;
    Assets::AddFolder(_build.path);
    GameSetting setting = GameSettingData::Setting();
    setting.cdnUrl = _server.url;
    setting.headKey = 1;
    setting.tailKey = 2;
    SetGameSetting(setting);
}

void PackagePlayer::SetGameSetting(const GameSetting& setting)
{
    // Written before the settings are loaded again, so that the load finds the new content.
    engine::Files::Write(_build.path + "/Resources/GameSetting.json", ToJson(setting));
    Assets::AddFolder(_build.path);
    GameSettingData::LoadSettingData();
}

static PackagePlayer::Files FilesOf(const std::string& packageName, const std::string& version,
                                    const PackagePlayer::Files& assets)
{
    PackagePlayer::Files files;
    PackageManifest manifest{.version = version};
    for (const auto& [path, asset] : assets)
    {
        // The asset "ui/icon.png" of version "2" becomes "icon.png_2". The folder is lost, so the
        // last parts of the paths have to differ within a package.
        const std::string name = path.substr(path.rfind('/') + 1) + "_" + version;
        // Size and hash are those of the plain asset, not of the scrambled file.
        manifest.files.push_back({path, name, (long long)asset.size(), sdk::HashOf(asset, 64), "0af3"});
        files[packageName + "/" + name] = Encrypted(asset);
    }
    files[packageName + "/" + packageName + "_" + version + ".json"] = ToJson(manifest);
    return files;
}

void PackagePlayer::Publish(const std::string& packageName, const std::string& version, const Files& assets)
{
    for (const auto& [file, content] : FilesOf(packageName, version, assets))
        SetResponse(file, WebServer::Page(content));
    // Comes last: each response is set under its own lock, and a client that reads the new version
    // must already find its files.
    SetResponse(packageName + "/" + packageName + ".version", WebServer::Page(version + "\n"));
}

void PackagePlayer::Ship(const std::string& packageName, const std::string& version, const Files& assets,
                         const std::string& generation)
{
    BuildinFileManifest list;
    for (const auto& [file, content] : FilesOf(packageName, version, assets))
    {
        engine::Files::Write(_build.path + "/StreamingAssets/" + file, content);
        // Cuts off the package's folder: "Pond/Pond_2.json" is listed as "Pond_2.json".
        list.BuildinFiles.push_back({packageName, file.substr(packageName.size() + 1), "0af3"});
    }
    engine::Files::Write(_build.path + "/Resources/BuildinFileManifest.json", ToJson(list));
    GameSetting setting = GameSettingData::Setting();
    setting.SetDefaultPackagePlayMode({.packageName = packageName,
                                       .playMode = PlayMode::Host,
                                       .generation = generation,
                                       .packageVersion = version});
    SetGameSetting(setting);
}

std::string PackagePlayer::SetResponse(const std::string& file, const std::string& answer)
{
    std::lock_guard lock(_mutex);
    // A file without a response so far gets an entry here, and the result is then empty.
    return std::exchange(_responses[file], answer);
}

std::vector<std::string> PackagePlayer::RequestedFiles()
{
    std::lock_guard lock(_mutex);
    std::ranges::sort(_requestedFiles); // requests are concurrent, so their order is random
    return std::exchange(_requestedFiles, {});
}

std::string PackagePlayer::HandleRequest(const std::string& path)
{
    const std::string folder = "/Bundles/Android/";
    std::lock_guard lock(_mutex);
    // "/Bundles/Android/Pond/Pond.version?x=1" becomes "Pond/Pond.version". Only the length of the
    // folder is cut off, so each path has to start with it.
    const std::string file = path.substr(0, path.find('?')).substr(folder.size());
    // Noted before the lookup, so files that are not found are listed too.
    _requestedFiles.push_back(file);
    auto answer = _responses.find(file);
    return answer != _responses.end() ? answer->second : WebServer::Page("", "404 Not Found");
}

} // namespace game
