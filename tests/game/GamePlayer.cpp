#include "GamePlayer.h"

#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "game/Components.h"

namespace game
{

GamePlayer::GamePlayer()
{
    ThisDevice().dataFolder = _folder.path;
    Assets::AddFolder("../../assets");
    RegisterGame();
    Start();
}

GamePlayer::~GamePlayer()
{
    Scene::End();
    ThisDevice().dataFolder.clear();
}

void GamePlayer::Restart()
{
    Scene::End();
    Start();
}

void GamePlayer::Start()
{
    Scene::Root().AddTemplate("FirstScene");
}

} // namespace game
