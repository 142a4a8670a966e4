/*
 * Runs the SDK on an engine player with a temporary data folder: a restart replaces the program
 * but keeps the folder, so the new program finds the old one's data.
 */
#include "SdkPlayer.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "phone/RegisterServices.h"
#include "sdk/core/config/RemoteConfigManager.h"
#include <sstream>

namespace sdk
{

SdkPlayer::SdkPlayer()
{
    engine::ThisDevice().dataFolder = folder.path;
    Restart();
}

SdkPlayer::~SdkPlayer()
{
    _player.reset();
    engine::ThisDevice().dataFolder.clear();
}

void SdkPlayer::Restart()
{
    _player.reset();
    _player.emplace();
    phone::RegisterServices();
}

void SdkPlayer::FetchConfig(const std::string& json)
{
    engine::Files::Write(folder.path + "/remote_config.json", json);
    RemoteConfigManager::Instance().ForceFetch();
}

std::string SdkPlayer::Reports() const
{
    std::istringstream lines(engine::Files::Read(folder.path + "/logs/analytics.log").value_or(""));
    std::string reports;
    // Cuts the 16 characters of timestamp and space; substr would throw on a shorter line.
    for (std::string line; std::getline(lines, line);)
        reports += line.substr(std::string("20240531T183000 ").size()) + "\n";
    return reports;
}

} // namespace sdk
