/*
 * Runs the framework from its launcher to the game and checks the state it ends in, the errors it
 * logs and the data it saves. Each test makes its own player, whose constructor begins the launch;
 * half a simulated second is enough to finish it.
 */
#include "AppPlayer.h"
#include "engine/host/Device.h"
#include "engine/host/Preferences.h"
#include "framework/events/Define.h"
#include "framework/procedures/ProcedureGame.h"
#include "framework/procedures/ProcedureLauncher.h"
#include "framework/resources/GameSettingData.h"
#include "framework/storage/LocalStorageKit.h"

namespace game
{
namespace
{

int RootObjects()
{
    int count = 0;
    for (const Ref<Node>& node : Scene::Root().Children())
        count += node->name == "Root";
    return count;
}

TEST(AppTest, LaunchesTheGameOnce)
{
    AppPlayer player;
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureLauncher));
    bool left = false;
    // Added while the launcher is still the current procedure, so its exit is not missed.
    App::Event->AddEvent(Define::Event::ExitLauncherProcedure, App::Instance, [&] { left = true; });
    player.Wait(0.5f);
    EXPECT_TRUE(left);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureGame));
    EXPECT_EQ(RootObjects(), 1);
}

TEST(AppTest, UnsupportedPlayModeStopsTheLaunch)
{
    AppPlayer player;
    player.Wait(0.5f);
    for (const Ref<Node>& node : Scene::Root().Children())
        if (node->name == "Root")
            node->Destroy();
    GameSettingData::Setting().SetDefaultPackagePlayMode(
        {.packageName = "GamePackage", .playMode = PlayMode::Web});
    // The first launch is over, so the procedures are discarded and the launcher is entered anew,
    // now with a play mode it refuses.
    App::Procedure->Destroy();
    App::ChangeProcedure<ProcedureLauncher>();
    player.Wait(0.5f);
    EXPECT_EQ(player.Errors(), std::vector<std::string>{"暂不支持..."});
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureLauncher));
    EXPECT_EQ(RootObjects(), 0);
}

struct Diary : Component
{
    // Writes during destruction, so the final save has to come after the scene's components are
    // gone.
    void OnDestroy() override { App::LocalStorage->SetData("last words", "good night"); }
};

TEST(AppTest, SavesAtPauseAndAtTheEnd)
{
    AppPlayer player;
    Scene::Root().Add("diary")->Add<Diary>();
    App::LocalStorage->SetData("coins", 5);
    ThisDevice().paused.Set(true);
    // Set after the save at the pause, so only the save at the end can keep the 6.
    App::LocalStorage->SetData("coins", 6);
    ThisDevice().paused.Set(false);
    player.Restart();
    EXPECT_EQ(App::LocalStorage->GetData("coins", 0), 6);
    EXPECT_EQ(App::LocalStorage->GetData("last words", ""), "good night");
}

TEST(AppTest, FailingListenerLogsOneError)
{
    constexpr Event<> Broken{"Broken"};
    AppPlayer player;
    // Lets the launch finish, so that the failing event is the only source of errors.
    player.Wait(0.5f);
    App::Event->AddEvent(Broken, App::Instance, [] { throw std::runtime_error("on purpose"); });
    App::Event->DispatchEventLater(Broken);
    player.Wait(0.1f);
    EXPECT_EQ(player.Errors().size(), 1);
}

} // namespace
} // namespace game
