#include "framework/procedures/ProcedureGame.h"

#include "framework/resources/ResKit.h"

namespace game
{

void ProcedureGame::OnEnter()
{
    StartUp();
}

Task ProcedureGame::StartUp()
{
    std::string path = "Assets/" + App::Instance->startUpAppName + "/Bundles/Root/Root.prefab";
    co_await App::Res->LoadAssetAsync(path, "ProcedureGame");
    Scene::Root().AddTemplate(path);
}

} // namespace game
