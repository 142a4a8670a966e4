/*
 * Runs the framework on a temporary data folder and starts its first scene; the scene ends before
 * that folder is cleared, because components may still save while they are destroyed.
 */
#include "AppPlayer.h"

#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "framework/Components.h"

namespace game
{

AppPlayer::AppPlayer()
{
    ThisDevice().dataFolder = _folder.path;
    RegisterFramework();
    Assets::AddFolder("../../assets");
    Assets::AddFolder("templates");
    Start();
}

AppPlayer::~AppPlayer()
{
    Scene::End();
    ThisDevice().dataFolder.clear();
}

void AppPlayer::Restart()
{
    Scene::End();
    Start();
}

void AppPlayer::Start()
{
    Scene::Root().AddTemplate("FirstScene");
}

} // namespace game
