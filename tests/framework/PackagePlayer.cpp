#include "PackagePlayer.h"

#include "framework/resources/EncryptoHTXOR.h"
#include "framework/resources/GameSettingData.h"
#include "framework/resources/PackageManifest.h"
#include <algorithm>
#include <utility>

namespace game
{

std::string Scrambled(std::string asset)
{
    EncryptoHTXOR::XORBytes(asset, 1, 2);
    return asset;
}

PackagePlayer::PackagePlayer() : _server([this](const std::string& path) { return AnswerTo(path); })
{
    GameSetting& setting = GameSettingData::Setting();
    setting.cdnUrl = _server.url;
    setting.headKey = 1;
    setting.tailKey = 2;
}

void PackagePlayer::Publish(const std::string& packageName, const std::string& version, const Assets& assets)
{
    const std::string folder = packageName + "/";
    PackageManifest manifest{.version = version};
    for (const auto& [path, asset] : assets)
    {
        const std::string name = path.substr(path.rfind('/') + 1) + "_" + version;
        manifest.files.push_back(
            {.path = path, .name = name, .size = (long long)asset.size(), .hash = Sha256Of(asset)});
        Answer(folder + name, WebServer::Page(Scrambled(asset)));
    }
    Answer(folder + packageName + "_" + version + ".json", WebServer::Page(ToJson(manifest)));
    Answer(folder + packageName + ".version", WebServer::Page(version + "\n"));
}

void PackagePlayer::Answer(const std::string& file, const std::string& answer)
{
    std::lock_guard lock(_mutex);
    _answers[file] = answer;
}

std::vector<std::string> PackagePlayer::Asked()
{
    std::lock_guard lock(_mutex);
    std::ranges::sort(_asked); // several come at the same time
    return std::exchange(_asked, {});
}

std::string PackagePlayer::AnswerTo(const std::string& path)
{
    const std::string folder = "/Bundles/Android/";
    std::lock_guard lock(_mutex);
    const std::string file = path.substr(0, path.find('?')).substr(folder.size());
    _asked.push_back(file);
    auto answer = _answers.find(file);
    return answer != _answers.end() ? answer->second : WebServer::Page("", "404 Not Found");
}

} // namespace game
