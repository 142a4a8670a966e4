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
    Scene::Root().AddTemplate("FirstScene");
}

GamePlayer::~GamePlayer()
{
    Scene::End();
    ThisDevice().dataFolder.clear();
}

} // namespace game
