#include "framework/procedures/ProcedureHotUpdate.h"

#include "PackagePlayer.h"
#include "engine/assets/Assets.h"
#include "framework/events/EventKit.h"
#include "framework/procedures/ProcedureGame.h"
#include "framework/resources/ResKit.h"
#include <cstdlib>

namespace game
{
namespace
{

using Names = std::vector<std::string>;

struct ProcedureHotUpdateTest : testing::Test
{
    PackagePlayer player;

    ProcedureHotUpdateTest()
    {
        player.Wait(0.5f); // until the launcher is done
        App::Res->InitHostPackage("Pond", "7");
        player.Wait(0.1f);
    }
};

TEST_F(ProcedureHotUpdateTest, StartsTheGameWithTheLatestVersion)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    App::ChangeProcedure<ProcedureHotUpdate>({"Pond"});
    player.Wait(3.5f);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureHotUpdate));
    player.Wait(1);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureGame));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "a lily");
    EXPECT_EQ(player.Errors(), (Names{"更新Package Version...", "更新资源清单...", "创建补丁下载器...",
                                      "开始下载补丁文件..."}));

    App::ChangeProcedure<ProcedureHotUpdate>({"Pond"});
    player.Wait(3.5f);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureGame));
    EXPECT_EQ(player.Errors().back(), "没有下载文件");
}

TEST_F(ProcedureHotUpdateTest, StartsTheGameIfOldFilesCannotBeDeleted)
{
    player.Publish("Pond", "1", {{"Assets/lily.txt", "a lily"}});
    App::ChangeProcedure<ProcedureHotUpdate>({"Pond"});
    player.Wait(5);
    const std::string old = "'" + ResKit::GetDefaultSandboxRoot() + "/Pond/versions/1/Assets'";
    // chmod is enough, except for root, who needs chattr.
    (void)std::system(("chmod a-w " + old + "; chattr +i " + old + " 2>/dev/null").c_str());
    player.Publish("Pond", "2", {{"Assets/lily.txt", "two lilies"}});
    App::ChangeProcedure<ProcedureHotUpdate>({"Pond"});
    player.Wait(10);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureGame));
    EXPECT_EQ(Assets::Bytes("Assets/lily.txt"), "two lilies");
    (void)std::system(("chattr -i " + old + " 2>/dev/null; chmod u+w " + old).c_str());
    player.Errors();
}

TEST_F(ProcedureHotUpdateTest, StopsWithoutAServer)
{
    App::ChangeProcedure<ProcedureHotUpdate>({"Pond"});
    player.Wait(10);
    EXPECT_EQ(App::Procedure->GetCurrState(), typeid(ProcedureHotUpdate));
    EXPECT_EQ(player.Errors().size(), 2u);
}

TEST_F(ProcedureHotUpdateTest, QueuedEventsArriveWhileAProcedureFails)
{
    struct Failing : FsmState<App>
    {
        void OnUpdate() override { throw std::runtime_error("on purpose"); }
    };
    constexpr Event<> OnTick{"OnTick"};
    int ticks = 0;
    App::Event->AddEvent(OnTick, App::Instance, [&] { ++ticks; });
    App::ChangeProcedure<Failing>();
    App::Event->DispatchEventLater(OnTick);
    player.Wait(0.1f);
    EXPECT_EQ(ticks, 1);
    player.Errors();
}

} // namespace
} // namespace game
