/*
 * Runs the whole game inside a test process. The constructor sets the data folder and the assets
 * before Start adds the first scene, and then decides through the saved guide flag whether the
 * tutorial comes. Restart keeps the data folder, so the next start finds what the previous one
 * saved.
 */
#include "GamePlayer.h"

#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "framework/App.h"
#include "framework/storage/LocalStorageKit.h"
#include "game/Components.h"
#include "game/flow/IssueFixUtil.h"
#include "game/player/PrefsDefines.h"
#include "game/player/reports/StatisticsManager.h"
#include "phone/RegisterServices.h"
#include "sdk/core/start/LaunchArgsService.h"
#include <filesystem>

namespace game
{

std::vector<std::string> AllTemplates()
{
    // Relative to the working directory of the tests. The results are relative to this folder and
    // have no extension, which is the form that AddTemplate takes.
    const std::filesystem::path assets = "../../assets";
    std::vector<std::string> templates;
    for (const char* kind : {"Prefab", "Root"})
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(assets / "Assets/QNGame/Bundles" / kind))
            if (file.is_regular_file())
                templates.push_back(std::filesystem::relative(file, assets).replace_extension().string());
    return templates;
}

GamePlayer::GamePlayer(Knows what)
{
    ThisDevice().dataFolder = _folder.path;
    Assets::AddFolder("../../assets");
    RegisterGame();
    Start();
    App::LocalStorage->SetData(PrefsDefines::GuideCompleted, what == Knows::HowToPlay);
    IssueFixUtil::NewPlayerDataFix();
}

GamePlayer::~GamePlayer()
{
    Scene::End();
    // The device outlives this object, while the temporary folder is about to go.
    ThisDevice().dataFolder.clear();
}

void GamePlayer::Restart()
{
    Scene::End();
    Start();
}

void GamePlayer::UnlockProps()
{
    for (int stages = 0; stages < 10; ++stages)
        StatisticsManager::UpdateBPlay();
}

void GamePlayer::Start()
{
    // The launch arguments and the services must be set before the first scene is added, as it is
    // what starts the game.
    if (hasTestAds)
        sdk::LaunchArgsService::Bundle() = {{"kivo_debug", "true"}, {"kivo_enable_mock", "true"}};
    if (hasPhone)
        phone::RegisterServices();
    Scene::Root().AddTemplate("FirstScene");
}

} // namespace game
